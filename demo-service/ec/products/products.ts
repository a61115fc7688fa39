import type { EcProduct, EcSku } from '../../../src/core/records/ec/products'
import type { Area, Call } from '../../core/call'
import { filtered, paged } from '../../core/kept'
import { refuse } from '../../core/refusal'
import { sceneryOf } from '../../core/scenery'
import { records, type Scope } from '../../core/world'
import { leftOf } from '../../stock/stock'
import { ticketTypes, type TypeRecord } from '../../tickets/tickets'
import { isSoldOn } from '../../orders/ticketSales'
import { merchants } from '../merchants/merchants'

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
  categoryCode: string
  merchantId: number | null
  /** Tickets are sold from the ticket type's own price and stock. */
  ticketTypeId?: number
  coverImage: string
  images: string[]
  refundRule: string
  detailContent: string
  salesCount: number
  viewCount: number
  sortOrder: number
  status: number
}

export interface Category {
  categoryCode: string
  categoryName: string
  sortOrder: number
}

export const categories = records<Category>('categoryCode', () =>
  [
    ['TICKET', '门票'],
    ['FOOD', '海味美食'],
    ['SOUVENIR', '文创伴手礼'],
    ['HOTEL', '酒店民宿'],
    ['HANDICRAFT', '手作体验'],
    ['TOUR', '一日游'],
    ['ACTIVITY', '活动'],
    ['CAMP', '露营烧烤'],
    ['SCRIPT', '剧本杀'],
  ].map(([categoryCode, categoryName], sortOrder) => ({ categoryCode, categoryName, sortOrder })),
)

type Seed = [
  name: string,
  subtitle: string,
  category: string,
  merchant: number | null,
  sales: number,
  skus: SkuSeed[],
]
type SkuSeed = [name: string, yuan: number, originalYuan: number | null, stock: number]

const SEEDS: Seed[] = [
  [
    '黄鱼鲞礼盒',
    '码头日晒三天，整条去内脏',
    'FOOD',
    1,
    862,
    [
      ['单条 400g', 88, 108, 120],
      ['双条礼盒', 168, 208, 60],
    ],
  ],
  [
    '紫菜虾皮汤料',
    '头水紫菜，冲泡即食',
    'FOOD',
    1,
    1530,
    [
      ['10 包', 29.9, 39, 300],
      ['30 包', 79, 117, 90],
    ],
  ],
  ['烤虾干', '不加盐，开袋即食', 'FOOD', 1, 946, [['250g', 58, null, 140]]],
  ['海苔苔条酥', '老师傅现烤', 'FOOD', 1, 421, [['一盒', 25, null, 3]]],
  [
    '岩层纹丝巾',
    '以千层岩崖的色带入画',
    'SOUVENIR',
    2,
    213,
    [
      ['真丝方巾', 239, 299, 40],
      ['棉质方巾', 89, null, 80],
    ],
  ],
  [
    '潮汐冰箱贴',
    '转动圆盘看当月潮汐',
    'SOUVENIR',
    2,
    1204,
    [
      ['单枚', 22, 28, 400],
      ['四季套装', 79, 112, 65],
    ],
  ],
  ['化石拓印笔记本', '拓自馆藏三叶虫', 'SOUVENIR', 2, 388, [['A5', 35, null, 150]]],
  [
    '听潮海景房',
    '躺着看日出，含双早',
    'HOTEL',
    3,
    176,
    [
      ['平日一晚', 468, 568, 8],
      ['周末一晚', 668, 768, 0],
    ],
  ],
  [
    '贝壳风铃手作',
    '约 60 分钟，成品带走',
    'HANDICRAFT',
    2,
    265,
    [
      ['单人', 58, null, 20],
      ['亲子', 98, 116, 20],
    ],
  ],
  [
    '赶海半日游',
    '向导带队，含工具与讲解',
    'TOUR',
    3,
    512,
    [
      ['成人', 98, 128, 40],
      ['儿童', 58, null, 40],
    ],
  ],
  ['星空观测夜', '天文台老师带看冬季星空', 'ACTIVITY', null, 97, [['单人', 48, null, 30]]],
  ['潮间带小课堂', '跟着讲解员翻石头找螃蟹', 'ACTIVITY', null, 318, [['单人', 28, null, 24]]],
  ['渔家晒鲞体验', '剖鱼、抹盐、上架，学一门老手艺', 'ACTIVITY', 1, 142, [['单人', 68, 88, 12]]],
  ['拓印工作坊', '把三亿年前的纹理带回家', 'ACTIVITY', 2, 205, [['单人', 58, null, 16]]],
  ['落日海堤音乐会', '本地乐队，自带坐垫', 'ACTIVITY', null, 431, [['单人', 38, null, 120]]],
  ['望潮营地过夜', '帐篷、睡袋与炭火备齐', 'CAMP', 3, 88, [['双人帐篷', 298, 368, 10]]],
  ['灯塔谜案', '六人推理，实景开局', 'SCRIPT', 3, 64, [['单人', 128, null, 18]]],
]

/** What the shop has sold so far of each ticket type. */
const TICKETS_SOLD: Record<number, number> = { 1: 4200, 2: 3640, 3: 3080, 5: 2520, 6: 1960, 8: 1400 }
const FIRST_TICKET_PRODUCT = 100

const ticketProduct = ({ ticketTypeId, name, sortNo }: TypeRecord): Product => ({
  productId: FIRST_TICKET_PRODUCT + ticketTypeId,
  productName: name,
  subtitle: '凭身份证或订单码入园',
  categoryCode: 'TICKET',
  merchantId: null,
  ticketTypeId,
  coverImage: sceneryOf(name),
  images: [sceneryOf(name)],
  refundRule: '游玩日前未核销可退',
  detailContent: '<p>含主景区全部开放景点，演出与摆渡车另行预约。</p>',
  salesCount: TICKETS_SOLD[ticketTypeId] ?? 0,
  viewCount: (TICKETS_SOLD[ticketTypeId] ?? 0) * 5,
  sortOrder: SEEDS.length + sortNo,
  status: 1,
})

const table = records<Product>(
  'productId',
  () =>
    SEEDS.map(([productName, subtitle, categoryCode, merchantId, salesCount], i) => ({
      productId: i + 1,
      productName,
      subtitle,
      categoryCode,
      merchantId,
      coverImage: sceneryOf(productName),
      images: [sceneryOf(productName), sceneryOf(`${productName}二`)],
      refundRule: categoryCode === 'FOOD' ? '签收 7 天内未拆封可退' : '使用前可退',
      detailContent: `<p>${subtitle}。</p><p>由景区商家直接供应，下单后凭订单到店或等待发货。</p>`,
      salesCount,
      viewCount: salesCount * 7 + 31,
      sortOrder: i,
      status: 1,
    })),
  '商品不存在或已下架',
)

/** The shop's products. Every ticket type is one of them, also one that was just created, and bears the type's name. */
export function products(scope: Scope) {
  const all = table(scope)
  for (const type of ticketTypes(scope).where(({ category }) => category !== 'card')) {
    const known = all.find(FIRST_TICKET_PRODUCT + type.ticketTypeId)
    if (known) known.productName = type.name
    else all.add(ticketProduct(type))
  }
  return all
}

/** Whether visitors may buy it: a ticket only while the office sells its type in the shop. */
export function isOffered(scope: Scope, { status, ticketTypeId }: Product): boolean {
  const type = ticketTypes(scope).find(ticketTypeId)
  return status === 1 && (!ticketTypeId || (!!type && isSoldOn(scope, type, 'self')))
}

export const skus = records<Sku>(
  'skuId',
  () =>
    SEEDS.flatMap(([, , , , , list], i) =>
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
      skuName: '标准票',
      priceCent: type.priceCent,
      stock: leftOf(scope, type, scope.day()),
      status: type.status === 1 ? 1 : 2,
    },
  ]
}

const yuan = (cents: number) => cents / 100

const skuView = (sku: Sku): EcSku => ({
  skuId: sku.skuId,
  skuName: sku.skuName,
  priceYuan: yuan(sku.priceCent),
  originalPriceYuan: sku.originalCent ? yuan(sku.originalCent) : null,
  stock: sku.stock,
  status: sku.status,
})

/** A product under the names of the visitor's screens and of its administrators. */
function productView(scope: Scope, product: Product): EcProduct & { id: number; minPrice: number } {
  const list = skusOf(scope, product)
  const cheapest = list.reduce((best, sku) => (sku.priceCent < best.priceCent ? sku : best), list[0]!)
  const merchant = merchants(scope).find(product.merchantId)
  const price = yuan(cheapest?.priceCent ?? 0)
  return {
    id: product.productId,
    productId: product.productId,
    productName: product.productName,
    subtitle: product.subtitle,
    coverImage: product.coverImage,
    imagesJson: JSON.stringify(product.images),
    categoryCode: product.categoryCode,
    categoryDesc: categories(scope).find(product.categoryCode)?.categoryName,
    refundRule: product.refundRule,
    salesCount: product.salesCount,
    viewCount: product.viewCount,
    minPrice: price,
    minPriceYuan: price,
    originalMinPriceYuan: cheapest?.originalCent ? yuan(cheapest.originalCent) : null,
    merchantId: product.merchantId,
    merchantName: merchant?.merchantName,
    merchantCard: merchant && {
      merchantName: merchant.merchantName,
      score: merchant.score,
      openTime: merchant.openTime,
      address: merchant.address,
      contactPhone: merchant.contactPhone,
    },
    detailContent: product.detailContent,
    skuList: list.map(skuView),
  }
}

function onSale(call: Call) {
  const { scope, query } = call
  const { list = [], total } = paged(
    filtered(products(scope).all(), call, {
      search: ['productName', 'subtitle'],
      only: (product) =>
        isOffered(scope, product) &&
        (!query.categoryCode || product.categoryCode === query.categoryCode) &&
        (!query.merchantId || String(product.merchantId) === query.merchantId),
      order: (a, b) => a.sortOrder - b.sortOrder,
    }),
    { query: { page: '1', size: '20', ...query } },
  )
  return { list: list.map((product) => productView(scope, product)), total }
}

export const productArea: Area = {
  'GET /api/v1/ec/product/category/list': ({ scope }) =>
    categories(scope)
      .all()
      .sort((a, b) => a.sortOrder - b.sortOrder),

  'GET /api/v1/ec/product/list': onSale,

  'GET /api/v1/ec/product/{productId}': ({ scope, params }) => {
    const product = products(scope).get(params.productId)
    if (!isOffered(scope, product)) refuse('商品不存在或已下架')
    product.viewCount += 1
    return productView(scope, product)
  },

  'GET /api/v1/ec/product/{productId}/sku': ({ scope, params }) =>
    skusOf(scope, products(scope).get(params.productId)).map(skuView),

  'GET /api/v1/ec/product/with-merchant': (call) => {
    const { list, total } = onSale(call)
    return {
      total,
      list: list.map((product) => ({ ...product, merchant: merchants(call.scope).find(product.merchantId) })),
    }
  },
}
