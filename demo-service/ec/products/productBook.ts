import type { EcCategory } from '../../../src/core/records/ec/products'
import { refuse } from '../../core/refusal'
import { sceneryOf } from '../../core/scenery'
import { platformWide, records, type Place, type Scope } from '../../core/world'
import { isSoldOn, needsHolders } from '../../orders/ticketSales'
import { leftOf } from '../../stock/quotas'
import { ticketTypes, usesOf, validityDesc, type TypeRecord } from '../../tickets/ticketTypes'
import { productSeeds } from './productSeeds'

export interface Sku {
  skuId: number
  productId: number
  skuName: string
  priceCent: number
  originalCent?: number
  costCent?: number
  stock: number
  /** 1 on sale, 2 off sale. */
  status: number
}

export interface Product {
  productId: number
  productName: string
  subtitle: string
  /** The summary on list cards. */
  brief?: string
  /** To be known before buying. */
  notice?: string
  address?: string
  longitude?: number
  latitude?: number
  /** Without one, the merchant's. */
  contactPhone?: string
  categoryCode: string
  /** Nobody: the park sells it itself. */
  merchantId: number | null
  /** Tickets are sold from the ticket type's own price and stock. */
  ticketTypeId?: number
  /** What it costs as long as it has no SKU. */
  priceCent?: number
  coverImage: string
  images: string[]
  refundRule: string
  detailContent: string
  viewCount: number
  sortOrder: number
  /** A code of `PRODUCT_STATUS`. */
  status: number
}

/** The code of `PRODUCT_STATUS` with which visitors see it. */
export const ON_SHELF = 1

export type Category = Required<EcCategory>

/** Every park's products stand in the platform's own categories. */
export const categories = platformWide(
  records<Category>('categoryCode', () =>
    (
      [
        ['TICKET', '门票', 'Ticket', null],
        ['FOOD', '海味美食', 'Dish', null],
        ['SOUVENIR', '文创伴手礼', 'Present', null],
        ['HOTEL', '酒店民宿', 'House', 104],
        ['HANDICRAFT', '手作体验', 'Brush', 105],
        ['TOUR', '一日游', 'Guide', 106],
        ['ACTIVITY', '活动', 'Flag', 107],
        ['CAMP', '露营烧烤', 'Sunny', 108],
        ['SCRIPT', '剧本杀', 'Reading', 109],
      ] as const
    ).map(([categoryCode, categoryName, icon, categoryId], sortOrder) => ({
      ...{ categoryId, categoryCode, categoryName, icon, sortOrder },
      parentId: 0,
    })),
  ),
)

/** How often visitors have looked at each ticket type. */
const TICKETS_SEEN: Record<number, number> = { 1: 84210, 2: 36480, 3: 30770, 5: 25260, 6: 19610, 8: 14030 }
const FIRST_TICKET_PRODUCT = 100

const isForOneDay = (type: TypeRecord) => usesOf(type) === 1

/** The shop asks for no date: what it sells is for the day on which it is bought. */
const ticketProduct = (type: TypeRecord): Product => ({
  productId: FIRST_TICKET_PRODUCT + type.ticketTypeId,
  productName: type.name,
  subtitle: `${isForOneDay(type) ? '仅限当天' : '当天起'}入园，其它日期请到「门票预约」`,
  categoryCode: 'TICKET',
  merchantId: null,
  ticketTypeId: type.ticketTypeId,
  coverImage: sceneryOf(type.name),
  images: [sceneryOf(type.name)],
  refundRule: '未使用当天可退，过期不退',
  detailContent: '<p>含主景区全部开放景点，演出与摆渡车另行预约。</p>',
  viewCount: TICKETS_SEEN[type.ticketTypeId] ?? 0,
  sortOrder: productSeeds.length + type.sortNo,
  status: 1,
})

const table = records<Product>(
  'productId',
  () =>
    productSeeds.map(([productName, subtitle, categoryCode, merchantId, viewCount, , more], i) => ({
      productId: i + 1,
      productName,
      subtitle,
      categoryCode,
      merchantId,
      coverImage: sceneryOf(productName),
      images: [sceneryOf(productName), sceneryOf(`${productName}二`)],
      refundRule: categoryCode === 'FOOD' ? '签收 7 天内未拆封可退' : '使用前可退',
      detailContent: `<p>${subtitle}。</p><p>由景区商家直接供应，下单后凭订单到店或等待发货。</p>`,
      viewCount,
      sortOrder: i,
      status: 1,
      ...more,
    })),
  '商品不存在或已下架',
)

/** The shop's products. Every ticket type is one of them, as long as there is the type, and bears its name. */
export function products(place: Place) {
  const all = table(place)
  const types = ticketTypes(place).where(({ category }) => category !== 'card')
  const typeIds = new Set(types.map(({ ticketTypeId }) => ticketTypeId))
  for (const { productId } of all.where(({ ticketTypeId: id }) => !!id && !typeIds.has(id))) {
    all.remove(productId)
  }
  for (const type of types) {
    const known = all.find(FIRST_TICKET_PRODUCT + type.ticketTypeId)
    if (known) known.productName = type.name
    else all.add(ticketProduct(type))
  }
  return all
}

/** Whether it is listed among things to buy: nobody can name the holders of a ticket in a cart. */
export function isListed(scope: Scope, product: Product): boolean {
  const type = ticketTypes(scope).find(product.ticketTypeId)
  return isOffered(scope, product) && !(type && needsHolders(scope, type, scope.day()))
}

/** Whether visitors may buy it: a ticket only while the office sells its type in the shop. */
export function isOffered(scope: Scope, { status, ticketTypeId }: Product): boolean {
  const type = ticketTypes(scope).find(ticketTypeId)
  return status === ON_SHELF && (!ticketTypeId || (!!type && isSoldOn(scope, type, 'self')))
}

export const skus = records<Sku>(
  'skuId',
  () =>
    productSeeds.flatMap(([, , , , , list], i) =>
      list.map(([skuName, yuan, originalYuan, stock]) => ({
        productId: i + 1,
        skuName,
        priceCent: Math.round(yuan * 100),
        originalCent: originalYuan ? originalYuan * 100 : undefined,
        costCent: Math.round(yuan * 55),
        stock,
        status: 1,
      })),
    ),
  '商品规格不存在',
)

/** A ticket's one SKU carries the ticket type's price and today's rest. */
export function skusOf(scope: Scope, product: Product): Sku[] {
  if (!product.ticketTypeId) return skus(scope).where((sku) => sku.productId === product.productId)
  const type = ticketTypes(scope).find(product.ticketTypeId)
  if (!type) return []
  return [
    {
      skuId: product.productId,
      productId: product.productId,
      skuName: isForOneDay(type) ? '当日票' : validityDesc(type),
      priceCent: type.priceCent,
      stock: leftOf(scope, type, scope.day()),
      status: type.status === 1 ? 1 : 2,
    },
  ]
}

/** Visitors buy a size: without any, a product on the shelf could only be looked at. */
export function checkShelf(scope: Scope, product: Product, status = product.status): void {
  if (status === ON_SHELF && !skusOf(scope, product).length) refuse('该商品还没有规格，不能上架')
}

/** Whoever sets a price, sells nothing below its cost. */
export function checkPrice({
  skuName,
  priceCent,
  costCent = 0,
}: Pick<Sku, 'skuName' | 'priceCent' | 'costCent'>) {
  if (priceCent < costCent) refuse(`「${skuName}」的售价不能低于成本价`)
}
