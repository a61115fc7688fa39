import type { StatusTable } from '@/core/ui/statusTable'
import type { Id } from '../common'

/** Only 1 is on the shelf. */
export const PRODUCT_STATUS = {
  0: { text: '草稿', type: 'info' },
  1: { text: '上架', type: 'success' },
  2: { text: '下架', type: 'warning' },
  3: { text: '售罄', type: 'danger' },
  4: { text: '审核中', type: 'primary' },
} as const satisfies StatusTable

/** What an order is made of; decides how it is fulfilled. */
export const PRODUCT_TYPES = { TICKET: '门票', PHYSICAL: '实物', VIRTUAL: '虚拟' } as const
export type ProductType = keyof typeof PRODUCT_TYPES

export interface EcCategory {
  categoryCode: string
  categoryName: string
}

export interface EcSku {
  skuId: Id
  skuName: string
  priceYuan: number
  originalPriceYuan?: number | null
  stock: number
  /** 1: on sale. */
  status: number
}

export interface MerchantCard {
  merchantName: string
  score?: number
  openTime?: string
  address?: string
  contactPhone?: string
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
  categoryDesc?: string
  refundRule?: string
  salesCount?: number
  viewCount?: number
  minPriceYuan: number
  originalMinPriceYuan?: number | null
  merchantId?: Id | null
  merchantName?: string
  merchantCard?: MerchantCard
  /** The merchant's card in the list that is asked for with merchants. */
  merchant?: MerchantCard | null
  /** May hold markup; shown as text. */
  detailContent?: string
  skuList?: EcSku[]
}
