import type { Figure, Yuan } from '@/core/lib/money'
import type { Id } from '../common'

/** Only 1 is on the shelf. */
export const PRODUCT_STATUS = {
  0: '草稿',
  1: '上架',
  2: '下架',
  3: '售罄',
  4: '审核中',
} as const

/** What an order is made of; decides how it is fulfilled. */
export const PRODUCT_TYPES = { TICKET: '门票', PHYSICAL: '实物', VIRTUAL: '虚拟' } as const
export type ProductType = keyof typeof PRODUCT_TYPES

export interface EcCategory {
  categoryCode: string
  categoryName: string
  /** None for a category that every park has. */
  categoryId?: Id | null
  /** The name of one of the icons. */
  icon?: string
  sortOrder?: number
  parentId?: Id | null
}

export interface EcSku {
  skuId: Id
  skuName: string
  priceYuan: Yuan
  originalPriceYuan?: Yuan | null
  /** What the park paid for it; only its administrators learn it. */
  costPriceYuan?: Yuan | null
  stock: number
  /** 1: on sale. */
  status: number
}

/** Prices in yuan. */
export interface SkuWrite {
  /** Left out, the SKU keeps its name. */
  skuName?: string
  price: number
  originalPrice: number | null
  costPrice: number | null
  stock: number
}

export interface MerchantCard {
  merchantName: string
  score?: number
  openTime?: string
  address?: string
  /** Masked; the link dials the whole number. */
  contactPhone?: string
  phoneCallable?: string
  longitude?: number
  latitude?: number
}

export interface EcProduct {
  productId: Id
  productName: string
  subtitle?: string
  coverImage?: string
  /** JSON text of a list of picture addresses. */
  imagesJson?: string
  categoryCode?: string
  categoryName?: string
  categoryDesc?: string
  refundRule?: string
  salesCount?: number
  viewCount?: number
  minPriceYuan: Yuan
  maxPriceYuan?: Yuan
  originalMinPriceYuan?: Yuan | null
  merchantId?: Id | null
  merchantName?: string
  merchantCard?: MerchantCard
  /** The merchant's card in the list that is asked for with merchants. */
  merchant?: MerchantCard | null
  /** May hold markup; shown as text. */
  detailContent?: string
  skuList?: EcSku[]
}

/** A product in the office's catalogue. */
export interface CatalogueProduct extends Pick<
  EcProduct,
  | 'productId'
  | 'productName'
  | 'subtitle'
  | 'categoryCode'
  | 'categoryName'
  | 'categoryDesc'
  | 'coverImage'
  | 'salesCount'
> {
  minPriceYuan?: Yuan | null
  maxPriceYuan?: Yuan | null
  sortOrder?: number
  status?: number
}

export interface CatalogueProductWrite {
  productName: string
  subtitle?: string
  categoryCode: string
  /** In yuan; holds as long as the product has no SKU. */
  price: number | null
  coverImage?: string
  sortOrder: number
  status: number
}

/** The products of one category, as the visitors' home page groups them. */
export interface ProductSection {
  key: string
  name: string
  /** Empty for the section of all products. */
  categoryCode?: string
  /** Nothing on the home page leads to it. */
  noModule?: boolean | number
  /** 0: what leads to it is switched off. */
  moduleEnabled?: number
  total: number
  onSale: number
}

/** A product with its whole content, as the office edits it by sections. */
export interface SectionProduct {
  id: Id
  productName: string
  subtitle?: string
  brief?: string
  categoryCode?: string
  coverImage?: string
  /** Markup as typed. */
  detailContent?: string
  notice?: string
  address?: string
  lng?: Figure
  lat?: Figure
  contactPhone?: string
  merchantId?: Id | null
  merchantName?: string
  minPrice?: Figure
  maxPrice?: Figure
  sortOrder?: number
  status?: number
  statusDesc?: string
}
