import type { NumberLike, Yuan } from '@/core/lib/money'
import type { Id } from '../common'

/** Only products with status 1 are on sale. */
export const PRODUCT_STATUS = {
  0: '草稿',
  1: '上架',
  2: '下架',
  3: '售罄',
  4: '审核中',
} as const

/** Type of a product or order. It decides how the order is fulfilled. */
export const PRODUCT_TYPES = { TICKET: '门票', PHYSICAL: '实物', VIRTUAL: '虚拟' } as const
export type ProductType = keyof typeof PRODUCT_TYPES

export interface EcCategory {
  categoryCode: string
  categoryName: string
  /** Missing for built-in categories. */
  categoryId?: Id | null
  /** Name of an icon. */
  icon?: string
  sortOrder?: number
  /** 0 or missing at the top level. */
  parentId?: Id | null
}

export interface EcSku {
  skuId: Id
  skuName: string
  priceYuan: Yuan
  /** Former price, shown crossed out. */
  originalPriceYuan?: Yuan | null
  /** Purchase price; only sent to administrators. */
  costPriceYuan?: Yuan | null
  stock: number
  /** 1 on sale. */
  status: number
}

/** Prices are in yuan. */
export interface SkuWrite {
  /** If left out, the SKU keeps its name. */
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
  /** Masked. `phoneCallable` is a link that dials the full number. */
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
  /** Picture addresses as JSON text. */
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
  /** Replaces `merchantCard` in the response of `ecProductApi.withMerchant`. */
  merchant?: MerchantCard | null
  /** Can contain HTML. Only show its text. */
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
  /** A code of `PRODUCT_STATUS`. */
  status?: number
}

export interface CatalogueProductWrite {
  productName: string
  subtitle?: string
  categoryCode: string
  /** In yuan. Only used while the product has no SKU. */
  price: number | null
  coverImage?: string
  sortOrder: number
  /** A code of `PRODUCT_STATUS`. */
  status: number
}

/** A category with the number of its products. */
export interface ProductSection {
  key: string
  name: string
  /** Empty for the section of all products. */
  categoryCode?: string
  /** True if no module on the visitors' home page opens the category. */
  noModule?: boolean | number
  /** 0 if that module is turned off. */
  moduleEnabled?: number
  total: number
  onSale: number
}

/** A product with all its texts, as the office edits it. */
export interface SectionProduct {
  id: Id
  productName: string
  subtitle?: string
  brief?: string
  categoryCode?: string
  coverImage?: string
  /** HTML as typed. */
  detailContent?: string
  notice?: string
  address?: string
  lng?: NumberLike
  lat?: NumberLike
  contactPhone?: string
  merchantId?: Id | null
  merchantName?: string
  minPrice?: NumberLike
  maxPrice?: NumberLike
  sortOrder?: number
  /** A code of `PRODUCT_STATUS`. */
  status?: number
  statusDesc?: string
}
