/*
 * Runs every filter of one table over the same three stores, and checks both the ids that remain,
 * in their order, and the title shown for that filter.
 */
import { expect, it } from 'vitest'
import type { NearbyStore } from '@/core/records/ec/nearby'
import { noFilter, filterStores, titleFor, type StoreFilter } from './storeFilter'

/**
 * Each store lacks some optional fields, so the rows also cover absent values: the keyword
 * "undefined" must find nothing.
 */
const stores: NearbyStore[] = [
  { merchantId: 1, storeName: '海味铺', categoryCode: 'FOOD', canExpress: true, intro: 'Since 1988' },
  { merchantId: 2, storeName: '面馆', categoryCode: 'FOOD', canPickup: true, featuredProducts: '黄鱼面' },
  { merchantId: 3, storeName: '客栈', canPickup: true, address: '望潮村', featuredProductList: ['观星房'] },
]

it.each<[chosen: Partial<StoreFilter>, matchingIds: number[], title: string]>([
  [{}, [1, 2, 3], '全部商家'],
  [{ category: 'FOOD', delivery: 'pickup' }, [2], '地方小吃'],
  [{ category: 'GONE' }, [], '商家列表'],
  [{ delivery: 'express' }, [1], '可邮寄商家'],
  [{ delivery: 'pickup' }, [2, 3], '到店自提商家'],
  [{ keyword: ' SINCE ' }, [1], '搜索结果'],
  [{ keyword: '望潮', delivery: 'pickup' }, [3], '搜索结果'],
  [{ keyword: '黄鱼' }, [2], '搜索结果'],
  [{ keyword: 'undefined' }, [], '搜索结果'],
  [{ keyword: '  ' }, [1, 2, 3], '全部商家'],
])('the filter %j keeps the stores %j, with the title "%s"', (chosen, matchingIds, title) => {
  // A row names only the fields it changes and noFilter supplies the rest, so {} keeps all three
  // stores.
  const filter = { ...noFilter(), ...chosen }
  expect(filterStores(stores, filter).map(({ merchantId }) => merchantId)).toEqual(matchingIds)
  expect(titleFor(filter, [{ code: 'FOOD', name: '地方小吃' }])).toBe(title)
})
