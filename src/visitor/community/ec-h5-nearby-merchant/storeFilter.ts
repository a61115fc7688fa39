import type { MerchantCategory } from '@/core/records/ec/merchants'
import type { NearbyStore } from '@/core/records/ec/nearby'

export const DELIVERIES = { '': '不限', express: '可邮寄', pickup: '到店自提' } as const
export type Delivery = keyof typeof DELIVERIES

export interface StoreFilter {
  /** A category's code; empty for all. */
  category: string
  delivery: Delivery
  keyword: string
}

export const noFilter = (): StoreFilter => ({ category: '', delivery: '', keyword: '' })

const wordsOf = ({ storeName, intro, featuredProducts, address }: NearbyStore): string =>
  [storeName, intro, featuredProducts, address].filter(Boolean).join(' ').toLowerCase()

export function storesFor(
  stores: NearbyStore[],
  { category, delivery, keyword }: StoreFilter,
): NearbyStore[] {
  const wanted = keyword.trim().toLowerCase()
  return stores.filter(
    (store) =>
      (!category || store.categoryCode === category) &&
      (delivery !== 'express' || store.canExpress) &&
      (delivery !== 'pickup' || store.canPickup) &&
      (!wanted || wordsOf(store).includes(wanted)),
  )
}

const DELIVERY_TITLES: Record<Delivery, string> = {
  '': '全部商家',
  express: '可邮寄商家',
  pickup: '到店自提商家',
}

export function titleFor(
  { category, delivery, keyword }: StoreFilter,
  categories: MerchantCategory[],
): string {
  if (category) return categories.find(({ code }) => code === category)?.name ?? '商家列表'
  return keyword.trim() ? '搜索结果' : DELIVERY_TITLES[delivery]
}
