/*
 * Gives a merchant the calls for its own shop: figures, products, reviews, settings and the
 * request for recommendation. The handlers written here start with shopWithAccess, which finds the
 * caller's shop and, when a panel is named, also asks for the platform's permission for it. The
 * merchantId they use afterwards comes from that shop and not from the request, so a merchant
 * can't pick another one's data.
 */
import { allow, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { pageOf, paged } from '../../core/lists'
import { refuse } from '../../core/refusal'
import { linesFor } from '../orders/orderState'
import { shopOrders } from '../orders/shopOrders'
import { savePicture } from '../pictures'
import { ON_SHELF, products } from '../products/productBook'
import { reviewForStaff } from '../reviewBook'
import { categoryOf, merchants, shopWithAccess, type Merchant } from './merchantBook'
import {
  groupedProducts,
  listOptions,
  myProducts,
  productView,
  rightsOf,
  setContent,
  setPrice,
  setShelf,
} from './merchantProducts'
import { reviewsOf } from './merchantReviews'
import { latitude, longitude, shopFields } from './shopFields'

/**
 * Names no panel, so a merchant with few permissions still gets its figures and, in panels, learns
 * which parts are open to it.
 */
function overview(call: Call) {
  const shop = shopWithAccess(call)
  const { merchantId, merchantName, grant } = shop
  const { priceEditable, onlineEditable } = rightsOf(shop)
  const shopProducts = products(call).where((product) => product.merchantId === merchantId)
  const online = shopProducts.filter(({ status }) => status === ON_SHELF).length
  // Offline means everything that isn't ON_SHELF, including products still being audited.
  return {
    merchant: { merchantName },
    stats: {
      productTotal: shopProducts.length,
      productOnline: online,
      productOffline: shopProducts.length - online,
      orderTotal: shopOrders(call).where((order) => linesFor(order, 'read', [merchantId]).length > 0).length,
      commentTotal: reviewsOf(call.scope, merchantId).length,
    },
    panels: grant.panels,
    canEditPrice: priceEditable,
    canToggleOnline: onlineEditable,
    opsOpenTime: grant.opsOpenTime,
  }
}

/** The merchant's own record, without the office's notes. Unlike visitors, it sees its whole phone number. */
const shopView = ({ grant: _officeNotes, ...shop }: Merchant) => ({
  ...shop,
  categoryDesc: categoryOf(shop)?.name,
})

function saveShop(call: Call) {
  const shop = shopWithAccess(call, 'setting')
  const fields = call.read(shopFields)
  // A form without coordinates leaves the position unchanged.
  const isPlaced = 'longitude' in call.input && 'latitude' in call.input
  // Both coordinates or neither: a longitude alone would be stored beside the old latitude and
  // move the shop to a place nobody chose.
  const place = isPlaced ? call.read({ longitude, latitude }) : {}
  // Only the fields read through shopFields and the position reach change, so terms such as
  // settleRate stay as they are even when sent.
  return shopView(merchants(call).change(shop.merchantId, { ...fields, ...place }))
}

/**
 * A shop that is already recommended gets that answer even if a request is still marked. The mark
 * is written straight to the stored record, and a second request is refused while it stands.
 */
function applyHot(call: Call) {
  const shop = shopWithAccess(call, 'setting')
  if (shop.hotRecommend) refuse('本店已在推荐位')
  if (shop.hotApply) refuse('已提交过申请，请等待平台审核')
  shop.hotApply = 1
  return { tip: '已提交热度推荐申请，请等待平台审核' }
}

/**
 * The check must come first, or a picture would be stored for a caller who is then refused.
 */
function upload(call: Call) {
  shopWithAccess(call)
  return savePicture(call)
}

/** Reviews of the shop and of its products, the newest first. */
function comments(call: Call) {
  // Reversing before paging puts the newest reviews on the first page. It relies on reviewsOf
  // listing the oldest first.
  const { merchantId } = shopWithAccess(call, 'comment')
  return paged(reviewsOf(call.scope, merchantId).reverse(), call, (review) =>
    reviewForStaff(call.scope, review),
  )
}

export const backOfficeArea: Area = allow('MERCHANT', {
  'GET /api/v1/ec/merchant/ops/overview': overview,
  'GET /api/v1/ec/merchant/ops/product/list': pageOf(myProducts, { ...listOptions, view: productView }),
  'GET /api/v1/ec/merchant/ops/product/grouped': groupedProducts,
  'PUT /api/v1/ec/merchant/ops/product/{productId}/content': setContent,
  'POST /api/v1/ec/merchant/ops/product/price': setPrice,
  'POST /api/v1/ec/merchant/ops/product/online': setShelf,
  'POST /api/v1/ec/merchant/ops/upload': upload,
  'GET /api/v1/ec/merchant/ops/comment/list': comments,
  'GET /api/v1/ec/merchant/ops/shop': (call) => shopView(shopWithAccess(call, 'setting')),
  'PUT /api/v1/ec/merchant/ops/shop': saveShop,
  'POST /api/v1/ec/merchant/ops/hot-apply': applyHot,
})
