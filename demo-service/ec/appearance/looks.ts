/*
 * Defines the tables of skins, themes, welcome texts and home modules, with the records each
 * starts with and the message for a missing one. The defaults for new skins and modules are also
 * the base of seeded records, so changing a default can change seeds too. Home modules are written
 * as compact rows, from which the jump type, target, category and owner are derived.
 */
import {
  SKIN_SOURCES,
  type HomeModule,
  type Skin,
  type VisitorTheme,
  type WelcomeText,
} from '../../../src/core/records/ec/appearance'
import { records } from '../../core/world'

/**
 * Must be the code of a seeded skin. It is the fallback for visitors without a valid choice and
 * the skin that an applied theme recolours.
 */
export const DEFAULT_SKIN = 'NATURE'

/**
 * An uploaded skin is active but not yet enabled for visitors, so it stays hidden until the office
 * switches it on. Its position puts it behind the seeded skins.
 */
export const newSkin: Omit<Skin, 'id' | 'code' | 'name' | 'primary' | 'secondary'> = {
  coverImage: '',
  bgImage: '',
  sortOrder: 99,
  status: 1,
  cEndEnabled: 0,
  isSpec: 0,
  skinSource: 'CUSTOM',
  skinSourceDesc: SKIN_SOURCES.CUSTOM,
  remark: '',
}

/**
 * The isSpec mark protects these skins from deletion. They are offered to visitors from the start.
 */
const builtIn = {
  ...newSkin,
  cEndEnabled: 1,
  isSpec: 1,
  skinSource: 'SPEC',
  skinSourceDesc: SKIN_SOURCES.SPEC,
} as const

export const skins = records<Skin>(
  'id',
  () => [
    { ...builtIn, code: 'NATURE', name: '自然风光', primary: '#2E8B6F', secondary: '#A8D5BA', sortOrder: 1 },
    {
      ...builtIn,
      code: 'GUOCHAO_V2',
      name: '国潮风',
      primary: '#C23A2B',
      secondary: '#1E3A5F',
      sortOrder: 2,
    },
    { ...builtIn, code: 'CARTOON', name: '亲子卡通', primary: '#FF9F43', secondary: '#54A0FF', sortOrder: 3 },
    {
      ...newSkin,
      code: 'SKIN_CHAOXI',
      name: '潮汐蓝',
      primary: '#1F6F9F',
      secondary: '#9FD3E6',
      sortOrder: 4,
      cEndEnabled: 1,
      remark: '夏季赶海活动',
    },
  ],
  '皮肤不存在或已删除',
)

/**
 * None is applied at first, so the default skin shows its own colours until the office picks a
 * theme.
 */
export const themes = records<VisitorTheme>(
  'id',
  () => [
    { name: '生态绿', primaryColor: '#2E8B6F', coverUrl: '', applied: false },
    { name: '礁石青', primaryColor: '#0D7C86', coverUrl: '', applied: false },
    { name: '晚霞红', primaryColor: '#B8523C', coverUrl: '', applied: false },
  ],
  '主题不存在或已删除',
)

/** Shown until the comfort model has its first rating. */
export const FIRST_BROADCAST = '当前体感较舒适，适合栈道漫步'

/**
 * The first text greets by name and is for signed-in visitors, so guests start with the other
 * three.
 */
export const welcomeTexts = records<WelcomeText>(
  'id',
  () => [
    { content: '{nickname}，欢迎回到澄湾岩汐！', type: 'WELCOME', loginOnly: 1, sortOrder: 1, status: 1 },
    { content: '欢迎来到澄湾岩汐国家地质公园', type: 'WELCOME', loginOnly: 0, sortOrder: 2, status: 1 },
    { content: FIRST_BROADCAST, type: 'COMFORT', loginOnly: 0, sortOrder: 3, status: 1 },
    {
      content: '今日低潮 15:20，赶海区 14:00 起开放',
      type: 'NOTICE',
      loginOnly: 0,
      sortOrder: 4,
      status: 1,
    },
  ],
  '文案不存在或已删除',
)

/**
 * A module created by the office is visible straight away, because its form has no status and this
 * one is used.
 */
export const newModule: Omit<HomeModule, 'id' | 'moduleKey' | 'moduleName'> = {
  icon: 'Grid',
  iconColor: '#2f6bff',
  sortOrder: 999,
  jumpType: 'CATEGORY',
  jumpTarget: '',
  categoryCode: '',
  ownerType: 'PLATFORM',
  priceControl: 'PLATFORM',
  remark: '',
  status: 1,
}

type Seed = [
  key: string,
  name: string,
  icon: string,
  iconColor: string,
  target: string,
  /** Category of the products that the page sells. */
  category?: string,
]

/** The target is a page of the visitor app, a product category, or empty. */
const MODULES: Seed[] = [
  ['ticket', '门票预约', 'Ticket', '#0d9488', '/ec/h5/ticket', 'TICKET'],
  ['guide', '导游预约', 'User', '#2f6bff', '/ec/h5/tour-guide'],
  ['show', '演出预约', 'Calendar', '#8b5cf6', '/ec/h5/show'],
  ['transit', '交通预约', 'Guide', '#0891b2', '/ec/h5/transit'],
  ['hotel', '酒店民宿', 'House', '#f59e0b', 'HOTEL'],
  ['handicraft', '非遗文创', 'Present', '#db2777', 'HANDICRAFT'],
  ['food', '餐饮美食', 'Dish', '#ef4444', 'FOOD'],
  ['hanfu', '汉服租赁', 'Avatar', '#db2777', '/ec/h5/hanfu'],
  ['camp', '露营烧烤', 'Sunny', '#16a34a', 'CAMP'],
  ['script', '剧本杀', 'Reading', '#8b5cf6', 'SCRIPT'],
  ['appointment', '项目预约', 'Flag', '#0891b2', '/ec/h5/appointment'],
  ['drive', '自驾游', 'Van', '#2f6bff', '/ec/h5/drive'],
  ['buddy', '周边搭子', 'Compass', '#16a34a', '/ec/h5/buddy'],
  ['gift', '土特产', 'Gift', '#f59e0b', 'SOUVENIR'],
  ['cruise', '观海游船', 'Ship', '#0891b2', ''],
]

/**
 * Holds keys from the rows above. For these modules both the owner and the price control go to the
 * merchant, so a renamed key must be changed here as well.
 */
const RUN_BY_MERCHANTS = ['hotel', 'food', 'camp', 'script']

/**
 * "/ec/h5/show" gives PAGE, "HOTEL" gives CATEGORY and an empty target gives NONE.
 */
function jumpTypeOf(target: string): HomeModule['jumpType'] {
  if (target.startsWith('/')) return 'PAGE'
  return target ? 'CATEGORY' : 'NONE'
}

export const modules = records<HomeModule>(
  'id',
  () =>
    MODULES.map(([moduleKey, moduleName, icon, iconColor, target, category = ''], index) => ({
      ...newModule,
      moduleKey,
      moduleName,
      icon,
      iconColor,
      sortOrder: index + 1,
      jumpType: jumpTypeOf(target),
      jumpTarget: target.startsWith('/') ? target : '',
      categoryCode: target.startsWith('/') ? category : target,
      ownerType: RUN_BY_MERCHANTS.includes(moduleKey) ? 'MERCHANT' : 'PLATFORM',
      priceControl: RUN_BY_MERCHANTS.includes(moduleKey) ? 'MERCHANT' : 'PLATFORM',
    })),
  '模块不存在或已删除',
)
