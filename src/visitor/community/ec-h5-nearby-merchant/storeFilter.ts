/*
 * Narrows a list of nearby stores by category, delivery and keyword, which must all match, and
 * chooses the title that fits the same filter. Both functions only read their arguments.
 */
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

const searchableTextOf = ({ storeName, intro, featuredProducts, address }: NearbyStore): string =>
  [storeName, intro, featuredProducts, address].filter(Boolean).join(' ').toLowerCase()

export function filterStores(
  stores: NearbyStore[],
  { category, delivery, keyword }: StoreFilter,
): NearbyStore[] {
  // Prepared like the searched text, so " SINCE " finds "Since 1988". A blank keyword becomes '',
  // which every string includes.
  const searchText = keyword.trim().toLowerCase()
  return stores.filter((store) => {
    if (category && store.categoryCode !== category) return false
    if (delivery === 'express' && !store.canExpress) return false
    if (delivery === 'pickup' && !store.canPickup) return false
    return searchableTextOf(store).includes(searchText)
  })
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
  // The category decides before keyword and delivery. The fallback covers a code that isn't in the
  // list, for example before the categories have loaded.
  if (category) return categories.find(({ code }) => code === category)?.name ?? '商家列表'
  return keyword.trim() ? '搜索结果' : DELIVERY_TITLES[delivery]
}
