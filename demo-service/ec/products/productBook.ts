import type { EcCategory } from '../../../src/core/records/ec/products'
import { refuse } from '../../core/refusal'
import { sceneryOf } from '../../core/scenery'
import { platformWide, records, type ScopeOrCall, type Scope } from '../../core/world'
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
  /** Conditions that buyers must know before they order. */
  notice?: string
  address?: string
  longitude?: number
  latitude?: number
  /** If empty, the merchant's number applies. */
  contactPhone?: string
  categoryCode: string
  /** Null if the park itself is the seller. */
  merchantId: number | null
  /** Set for tickets, whose price and stock come from the ticket type. */
  ticketTypeId?: number
  /** Price of a product without SKUs. */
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

/** The code of `PRODUCT_STATUS` for products that visitors can see. */
export const ON_SHELF = 1

export type Category = Required<EcCategory>

/** All parks use the same categories. */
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
      categoryId,
      categoryCode,
      categoryName,
      icon,
      sortOrder,
      parentId: 0,
    })),
  ),
)

/** Product views at the start, by ticket type. */
const TICKET_VIEWS: Record<number, number> = { 1: 84210, 2: 36480, 3: 30770, 5: 25260, 6: 19610, 8: 14030 }
const FIRST_TICKET_PRODUCT = 100

const isForOneDay = (type: TypeRecord) => usesOf(type) === 1

/** The shop doesn't ask for a date: a ticket is for the day on which it is bought. */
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
  viewCount: TICKET_VIEWS[type.ticketTypeId] ?? 0,
  sortOrder: productSeeds.length + type.sortNo,
  status: 1,
})

const storedProducts = records<Product>(
  'productId',
  () =>
    productSeeds.map(([productName, subtitle, categoryCode, merchantId, viewCount, , more], index) => ({
      productId: index + 1,
      productName,
      subtitle,
      categoryCode,
      merchantId,
      coverImage: sceneryOf(productName),
      images: [sceneryOf(productName), sceneryOf(`${productName}二`)],
      refundRule: categoryCode === 'FOOD' ? '签收 7 天内未拆封可退' : '使用前可退',
      detailContent: `<p>${subtitle}。</p><p>由景区商家直接供应，下单后凭订单到店或等待发货。</p>`,
      viewCount,
      sortOrder: index,
      status: 1,
      ...more,
    })),
  '商品不存在或已下架',
)

/** All products. Each ticket type is one of them, under its current name, until the type is deleted. */
export function products(scopeOrCall: ScopeOrCall) {
  const all = storedProducts(scopeOrCall)
  const types = ticketTypes(scopeOrCall).where(({ category }) => category !== 'card')
  const typeIds = new Set(types.map(({ ticketTypeId }) => ticketTypeId))
  for (const { productId } of all.where(({ ticketTypeId: id }) => !!id && !typeIds.has(id))) {
    all.remove(productId)
  }
  for (const type of types) {
    const existing = all.find(FIRST_TICKET_PRODUCT + type.ticketTypeId)
    if (existing) existing.productName = type.name
    else all.add(ticketProduct(type))
  }
  return all
}

/** Whether the shop's lists show it. Real-name tickets are missing: a cart can't send the visitors' names. */
export function isListed(scope: Scope, product: Product): boolean {
  const type = ticketTypes(scope).find(product.ticketTypeId)
  return isOffered(scope, product) && !(type && needsHolders(scope, type, scope.day()))
}

/** Whether visitors can buy it; a ticket only while its type is on sale in the shop. */
export function isOffered(scope: Scope, { status, ticketTypeId }: Product): boolean {
  const type = ticketTypes(scope).find(ticketTypeId)
  return status === ON_SHELF && (!ticketTypeId || (!!type && isSoldOn(scope, type, 'self')))
}

export const skus = records<Sku>(
  'skuId',
  () =>
    productSeeds.flatMap(([, , , , , list], index) =>
      list.map(([skuName, yuan, originalYuan, stock]) => ({
        productId: index + 1,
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

/** A ticket's only SKU has the price of its type, and the tickets left today as stock. */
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

/** Visitors buy SKUs, so a product without one can't go on sale. */
export function checkShelf(scope: Scope, product: Product, status = product.status): void {
  if (status === ON_SHELF && !skusOf(scope, product).length) refuse('该商品还没有规格，不能上架')
}

export function checkPrice({
  skuName,
  priceCent,
  costCent = 0,
}: Pick<Sku, 'skuName' | 'priceCent' | 'costCent'>) {
  if (priceCent < costCent) refuse(`「${skuName}」的售价不能低于成本价`)
}
