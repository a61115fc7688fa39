/*
 * Serves the back office in which a merchant runs its own shop: figures, products, pictures,
 * reviews and the shop's record. The handlers here take the shop from shopWith(call), not from a
 * merchant id in the request, and some also name the panel the request belongs to. Product work is
 * passed on to merchantProducts, while shop changes go through the readers below before they reach
 * the record.
 */
import { SHOP_PHONE_PATTERN } from '../../../src/core/records/ec/merchants'
import { allow, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { many, matching, optional, saying, text } from '../../core/input'
import { pageOf, paged } from '../../core/kept'
import { refuse } from '../../core/refusal'
import { shopOrders } from '../orders/shopOrders'
import { keepPicture } from '../pictures'
import { products } from '../products/productBook'
import { answerable } from '../reviewBook'
import { categoryNameOf, merchants, shopWith, type Merchant } from './merchantBook'
import {
  grouped,
  listing,
  myProducts,
  ON_SHELF,
  pictureAddress,
  productView,
  rightsOf,
  setContent,
  setPrice,
  setShelf,
} from './merchantProducts'
import { reviewsOf } from './merchantReviews'

function overview(call: Call) {
  const shop = shopWith(call)
  const { merchantId, merchantName, grant } = shop
  const { priceEditable, onlineEditable } = rightsOf(shop)
  const own = products(call).where((product) => product.merchantId === merchantId)
  const online = own.filter(({ status }) => status === ON_SHELF).length
  // An order can hold lines of several merchants. It counts once for this shop as soon as one line
  // matches, and a line whose merchantId is null matches no shop.
  const isOurs = (line: { merchantId: number | null }) => line.merchantId === merchantId
  return {
    merchant: { merchantName },
    stats: {
      productTotal: own.length,
      productOnline: online,
      productOffline: own.length - online,
      orderTotal: shopOrders(call).where(({ lines }) => lines.some(isOurs)).length,
      commentTotal: reviewsOf(call.scope, merchantId).length,
    },
    panels: grant.panels,
    canEditPrice: priceEditable,
    canToggleOnline: onlineEditable,
    opsOpenTime: grant.opsOpenTime,
  }
}

/**
 * What stands here can be written by merchants themselves through saveShop, so grants and
 * settlement terms have to stay out.
 */
const shopTexts = {
  merchantName: saying('请输入商家名称，最多 40 个字', text(40)),
  contactName: optional(text(20)),
  contactPhone: optional(saying('请输入正确的联系电话', matching(SHOP_PHONE_PATTERN))),
  address: optional(text(200)),
  navAddress: optional(text(100)),
  openTime: optional(text(30)),
  intro: optional(text(500)),
  businessScope: optional(text(300)),
  featuredProducts: optional(text(300)),
  notice: optional(text(300)),
  coverImage: optional(pictureAddress),
  images: many(pictureAddress, 60),
}

/**
 * The limit is inclusive on both sides: with 180, the values 180 and -180 pass and 180.1 is
 * refused. Numeric strings are refused too, and so is NaN, because its comparison is false.
 */
const degrees = (most: number) =>
  saying('请填写正确的经纬度', (value, name) =>
    typeof value === 'number' && Math.abs(value) <= most ? value : refuse(name),
  )

/** Its own record in whole: its phone number as well, which visitors see only in part. */
const shopView = (shop: Merchant) => ({ ...shop, categoryDesc: categoryNameOf(shop) })

function saveShop(call: Call) {
  const shop = shopWith(call, 'setting')
  const fields = call.read(shopTexts)
  // The shop keeps its position where the form sends none.
  const isPlaced = 'longitude' in call.input && 'latitude' in call.input
  // The test is for the keys, not their values: with only one of them the position stays as it
  // was, but a null sent for both is refused. Reading ends before change runs, so refused input
  // stores nothing.
  const place = isPlaced ? call.read({ longitude: degrees(180), latitude: degrees(90) }) : {}
  return shopView(merchants(call).change(shop.merchantId, { ...fields, ...place }))
}

function applyHot(call: Call) {
  const shop = shopWith(call, 'setting')
  // A shop can apply once at a time. The flag set below stays until the office decides through
  // setHot, which puts hotApply back to 0.
  if (shop.hotRecommend) refuse('本店已在推荐位')
  if (shop.hotApply) refuse('已提交过申请，请等待平台审核')
  shop.hotApply = 1
  return { tip: '已提交热度推荐申请，请等待平台审核' }
}

function upload(call: Call) {
  // Called for its check alone: if it throws, no picture is kept.
  shopWith(call)
  return keepPicture(call)
}

/** What visitors wrote about the shop and its products, the newest first. */
function comments(call: Call) {
  const { merchantId } = shopWith(call, 'comment')
  // reverse() reorders the array it is called on, so this relies on reviewsOf returning a new
  // array, oldest first.
  return paged(reviewsOf(call.scope, merchantId).reverse(), call, (review) => answerable(call.scope, review))
}

export const counterArea: Area = allow('MERCHANT', {
  'GET /api/v1/ec/merchant/ops/overview': overview,
  'GET /api/v1/ec/merchant/ops/product/list': pageOf(myProducts, { ...listing, view: productView }),
  'GET /api/v1/ec/merchant/ops/product/grouped': grouped,
  'PUT /api/v1/ec/merchant/ops/product/{productId}/content': setContent,
  'POST /api/v1/ec/merchant/ops/product/price': setPrice,
  'POST /api/v1/ec/merchant/ops/product/online': setShelf,
  'POST /api/v1/ec/merchant/ops/upload': upload,
  'GET /api/v1/ec/merchant/ops/comment/list': comments,
  'GET /api/v1/ec/merchant/ops/shop': (call) => shopView(shopWith(call, 'setting')),
  'PUT /api/v1/ec/merchant/ops/shop': saveShop,
  'POST /api/v1/ec/merchant/ops/hot-apply': applyHot,
})
