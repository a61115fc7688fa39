import { maskPhone } from '../../../src/core/lib/phone'
import {
  MERCHANT_CATEGORY_COLORS,
  type Merchant as MerchantView,
  type MerchantCategory,
  type MerchantGrant,
  type MerchantPanel,
} from '../../../src/core/records/ec/merchants'
import type { Call } from '../../core/call'
import { refuse } from '../../core/refusal'
import { sceneryOf } from '../../core/scenery'
import { records } from '../../core/world'

/** A merchant for office, shop and merchant console. Scores and counts are computed when they are read. */
export interface Merchant extends Omit<
  MerchantView,
  'categoryDesc' | 'categoryColor' | 'goodsScore' | 'commentCount' | 'accountIssued' | 'hotApplyDesc'
> {
  /** The account that runs the shop, once it was issued. */
  userId?: number
  /** The account that sent the application, if the applicant was signed in. */
  applicantId?: number
  grant: MerchantGrant
}

const CATEGORIES: MerchantCategory[] = [
  { code: 'LOCAL_FOOD', name: '地方小吃', icon: 'Food', desc: '现做现卖的本地味道' },
  { code: 'LOCAL_PRODUCT', name: '土特产', icon: 'Goods', desc: '海味干货与山货' },
  { code: 'FARMHOUSE', name: '农家乐民宿', icon: 'House', desc: '吃住一体的村里人家' },
  { code: 'HANDMADE', name: '手作文创', icon: 'Brush', desc: '手工艺与伴手礼' },
  { code: 'TRADITION_SKILL', name: '非遗技艺', icon: 'Medal', desc: '传统技艺体验与传习' },
]

export const merchantCategories = CATEGORIES.map((category) => ({
  ...category,
  color: MERCHANT_CATEGORY_COLORS[category.code],
}))

export const categoryOf = ({ categoryCode }: Pick<Merchant, 'categoryCode'>): MerchantCategory | undefined =>
  merchantCategories.find(({ code }) => code === categoryCode)

/** Visitors see a masked phone number, but can dial the whole one. */
export const phoneOf = ({ contactPhone }: Pick<Merchant, 'contactPhone'>) => ({
  contactPhone: maskPhone(contactPhone),
  phoneCallable: contactPhone && `tel:${contactPhone}`,
})

/** Names for codes of `MERCHANT_STATUS`. */
export const WAITING = 0
export const APPROVED = 1

export const NO_GRANT: MerchantGrant = {
  opsEnabled: 0,
  panels: [],
  priceControl: 'PLATFORM',
  onlineControl: 'PLATFORM',
}

type Seed = Omit<
  Merchant,
  'merchantId' | 'coverImage' | 'images' | 'hotRecommend' | 'settleType' | 'settleRate'
> &
  Partial<Merchant>

const SEEDS: Seed[] = [
  {
    merchantName: '阿婆海味铺',
    userId: 7,
    merchantAccount: 'merchant01',
    applyNo: 'SQ2026031240718253',
    status: 1,
    categoryCode: 'LOCAL_PRODUCT',
    contactName: '唐阿婆',
    contactPhone: '13900010007',
    openTime: '08:30-18:00',
    address: '澄湾岩汐主景区码头街 12 号',
    navAddress: '码头街老灯塔旁',
    longitude: 121.9412,
    latitude: 30.1287,
    businessScope: '海产干货零售',
    featuredProducts: '黄鱼鲞、紫菜汤料、烤虾干',
    intro: '三代人晒鱼，码头边自家晒场，当季现做。',
    hotRecommend: 1,
    recommendWeight: 90,
    bankName: '澄湾农商银行',
    bankAccount: '6228480310012345678',
    accountHolder: '唐阿婆',
    grant: {
      opsEnabled: 1,
      panels: ['product', 'order', 'comment', 'settle', 'setting'],
      priceControl: 'MERCHANT',
      onlineControl: 'MERCHANT',
      opsOpenTime: '2026-03-15 10:00:00',
    },
  },
  {
    merchantName: '汐石文创',
    applyNo: 'SQ2026042093350617',
    status: 1,
    categoryCode: 'HANDMADE',
    contactName: '苏未',
    contactPhone: '13900020022',
    openTime: '09:00-17:30',
    address: '地质博物馆一层',
    longitude: 121.9388,
    latitude: 30.1301,
    featuredProducts: '岩层纹丝巾、化石书签',
    hotApply: 1,
    grant: { ...NO_GRANT, opsEnabled: 1, panels: ['product', 'comment'], opsOpenTime: '2026-05-02 09:20:00' },
  },
  {
    merchantName: '听潮小筑民宿',
    applyNo: 'SQ2026051806294871',
    status: 1,
    categoryCode: 'FARMHOUSE',
    contactName: '葛老板',
    contactPhone: '13900020036',
    openTime: '全天',
    address: '望潮村 36 号',
    longitude: 121.9467,
    latitude: 30.1242,
    featuredProducts: '海景双人间、渔家早餐',
    grant: NO_GRANT,
  },
  {
    merchantName: '老船匠绳结坊',
    applyNo: 'SQ2026122071530946',
    status: 0,
    categoryCode: 'TRADITION_SKILL',
    contactName: '阮师傅',
    contactPhone: '13900020041',
    openTime: '10:00-17:00',
    address: '旧船坞 3 号',
    businessScope: '绳结编织体验',
    featuredProducts: '船用绳结手链、渔网挂画',
    intro: '做了四十年船缆，现在教游客打绳结。',
    grant: NO_GRANT,
  },
]

export const merchants = records<Merchant>(
  'merchantId',
  () =>
    SEEDS.map((seed, index) => ({
      merchantId: index + 1,
      coverImage: sceneryOf(seed.merchantName),
      images: [sceneryOf(`${seed.merchantName}二`)],
      hotRecommend: 0,
      recommendWeight: 0,
      hotApply: 0,
      settleType: 'T7',
      settleRate: 8,
      ...seed,
      grant: { ...seed.grant },
    })),
  '商家不存在',
)

/** The user's own shop. */
export const shopOf = (call: Call): Merchant =>
  merchants(call).where(({ userId }) => userId === call.user.userId)[0] ?? refuse('当前账号没有关联商家')

/** Whether the merchant has an account, and access to the page for shipping. */
export const canShip = ({ userId, grant }: Merchant): boolean =>
  !!userId && !!grant.opsEnabled && grant.panels.includes('order')

/** With this code the client shows a lock instead of the page. */
const NOT_GRANTED = 30001

/** The user's own shop, if the platform has opened this page of the back office to it. */
export function shopWithAccess(call: Call, panel?: MerchantPanel): Merchant {
  const shop = shopOf(call)
  if (!shop.grant.opsEnabled) refuse('商家运营管理后台尚未开通', NOT_GRANTED)
  if (panel && !shop.grant.panels.includes(panel)) refuse('该功能尚未对本店开通', NOT_GRANTED)
  return shop
}
