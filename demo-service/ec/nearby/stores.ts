/*
 * Shows guests the stores in and around a park, as a sorted list or one at a time. Approved
 * merchants and collected shops are first brought into one common form, so that sorting, paging
 * and lookup treat them alike. view() then adds what depends on the visitor's position or is meant
 * for display. The stores are put together anew for each request, so a decision or a hidden shop
 * takes effect at once.
 */
import type { NearbyStore } from '../../../src/core/records/ec/nearby'
import { guests, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { distanceText, metresBetween, type Coordinates } from '../../core/distance'
import { degrees, optional, integer } from '../../core/input'
import { refuse } from '../../core/refusal'
import { sceneryOf } from '../../core/scenery'
import type { Scope } from '../../core/world'
import { APPROVED, categoryOf, merchants, phoneOf, type Merchant } from '../merchants/merchantBook'
import { reviewsOf, scoreOf } from '../merchants/merchantReviews'
import { needsShipping } from '../orders/shopOrders'
import { isOffered, products, type Product } from '../products/productBook'
import { salesOf } from '../products/productViews'
import { collectedPlaces, type CollectedShop } from './library'

type Store = Omit<NearbyStore, 'categoryDesc' | 'distanceText' | 'featuredProductList' | 'phoneCallable'>

const offersOf = (scope: Scope, merchantId: number): Product[] =>
  products(scope).where((product) => product.merchantId === merchantId && isOffered(scope, product))

/** A merchant of the park. */
function ownStore(scope: Scope, merchant: Merchant): Store {
  // Fields are picked by name, so a new field of the merchant reaches guests only after it is
  // added here and below.
  const { merchantId, merchantName: storeName, coverImage, images, hotRecommend } = merchant
  const { openTime, businessScope, intro, notice, featuredProducts, categoryCode } = merchant
  const { address, navAddress, longitude, latitude, contactPhone } = merchant
  const offers = offersOf(scope, merchantId)
  // The score below is this value times 20, rounded: 4.6 becomes 92. Without a rating, both stay
  // empty.
  const goodsScore = scoreOf(scope, merchantId)
  return {
    merchantId,
    storeName,
    coverImage,
    images,
    hotRecommend,
    categoryCode,
    openTime,
    businessScope,
    intro,
    notice,
    featuredProducts,
    address,
    navAddress,
    longitude,
    latitude,
    contactPhone,
    goodsScore,
    score: goodsScore && Math.round(goodsScore * 20),
    commentCount: reviewsOf(scope, merchantId).length,
    canExpress: offers.some(needsShipping),
    canPickup: offers.length > 0,
    displayOnly: 0,
    onSaleCount: offers.length,
  }
}

/** A shop that was collected in the neighbourhood. It sells nothing here. */
const collectedStore = (shop: CollectedShop): Store => ({
  merchantId: shop.id,
  storeName: shop.name,
  categoryCode: shop.categoryCode,
  intro: shop.intro,
  openTime: shop.openTime,
  featuredProducts: shop.products,
  address: shop.address,
  longitude: shop.longitude,
  latitude: shop.latitude,
  contactPhone: shop.phone,
  coverImage: sceneryOf(shop.name),
  images: [],
  commentCount: 0,
  canExpress: false,
  canPickup: false,
  displayOnly: 1,
  onSaleCount: 0,
})

/**
 * A shop still waiting for its decision is left out, just like a hidden or blocked one.
 */
const storesOf = (scope: Scope): Store[] => [
  ...merchants(scope)
    .where(({ status }) => status === APPROVED)
    .map((merchant) => ownStore(scope, merchant)),
  ...collectedPlaces(scope)
    .shops.where(({ status, auditStatus }) => !!status && auditStatus === 'PASSED')
    .map(collectedStore),
]

/** The visitor's position, if the client sent it. */
function positionOf(call: Call): Coordinates | undefined {
  const { lat, lng } = call.read({ lat: optional(degrees(90)), lng: optional(degrees(180)) })
  // One coordinate alone counts as no position. The comparison with undefined keeps 0, which is a
  // valid degree.
  return lat === undefined || lng === undefined ? undefined : { latitude: lat, longitude: lng }
}

/**
 * Infinity puts stores without coordinates last and tells view() to leave out the distance.
 */
const metresTo = ({ longitude, latitude }: Store, here: Coordinates | undefined): number =>
  here && typeof longitude === 'number' && typeof latitude === 'number'
    ? metresBetween(here, { longitude, latitude })
    : Infinity

function view(store: Store, here: Coordinates | undefined): NearbyStore {
  const category = categoryOf(store)
  const metres = metresTo(store, here)
  // The fields of phoneOf() come last and replace those of the same name in the store. Products
  // are split at "、", so "蓝染方巾、帆布袋" gives two entries.
  return {
    ...store,
    categoryDesc: category?.name ?? '其它',
    categoryIcon: category?.icon,
    categoryColor: category?.color,
    distanceText: metres === Infinity ? undefined : distanceText(metres),
    featuredProductList: store.featuredProducts?.split('、') ?? [],
    ...phoneOf(store),
  }
}

/** The nearest first; without a position, the best rated first. */
function listStores(call: Call) {
  const { page, size } = call.read({ page: optional(integer(1), 1), size: optional(integer(1, 100), 20) })
  const here = positionOf(call)
  // Two stores without coordinates give Infinity - Infinity, which is NaN, and "|| 0" turns that
  // into a tie. Without a position, unrated stores count as 0. Ties keep the order of storesOf(),
  // merchants before collected shops.
  const stores = storesOf(call.scope).sort((a, b) =>
    here ? Math.sign(metresTo(a, here) - metresTo(b, here)) || 0 : (b.goodsScore ?? 0) - (a.goodsScore ?? 0),
  )
  // Page 2 of size 20 takes the indexes 20 to 39. A page past the end is empty, while the total
  // still counts all stores.
  const items = stores.slice((page - 1) * size, page * size).map((store) => view(store, here))
  return { items, total: stores.length }
}

function detail(call: Call): NearbyStore {
  const { scope, params } = call
  // Searches the same stores as the list, so a hidden or unapproved one can't be opened by its id
  // either. Ids are compared as strings because the one in the path is text.
  const store =
    storesOf(scope).find(({ merchantId }) => String(merchantId) === params.merchantId) ??
    refuse('商家不存在或已下架')
  // Sales have to be added before sorting, since salesCount comes from salesOf(). The three best
  // sellers remain.
  const topProducts = offersOf(scope, store.merchantId)
    .map((product) => {
      const { productId, productName, subtitle, coverImage } = product
      return { productId, productName, subtitle, coverImage, ...salesOf(scope, product) }
    })
    .sort((a, b) => b.salesCount - a.salesCount)
    .slice(0, 3)
  return { ...view(store, positionOf(call)), topProducts }
}

export const nearbyStoreArea: Area = guests({
  'GET /api/v1/ec/merchant/nearby': listStores,
  'GET /api/v1/ec/merchant/nearby/{merchantId}': detail,
})
