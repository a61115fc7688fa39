/*
 * Lets a shop view and change its own products within the rights that its grant gives it. Lookups
 * go through myProducts, which narrows the shared product table to the shop of the call. The
 * changes to price and shelf check the shop's right first, then the input, then the state of the
 * product, and write to the record last, so a refusal leaves it as it was. The content change
 * needs no such right, and keeps cover and gallery in step.
 */
import {
  PRODUCT_PRICE_MAX,
  type MerchantProductSection,
  type MerchantSectionProduct,
} from '../../../src/core/records/ec/merchants'
import type { Call } from '../../core/call'
import {
  untrimmedText,
  id,
  idIn,
  arrayOf,
  oneOf,
  optional,
  withMessage,
  text,
  yuan,
  type Reader,
} from '../../core/input'
import { by, filtered, recordFrom, type ListOptions } from '../../core/lists'
import { partOf } from '../../core/ownRecords'
import { refuse } from '../../core/refusal'
import { pictureAddress } from '../pictures'
import { checkPrice, checkShelf, ON_SHELF, products, skusOf, type Product } from '../products/productBook'
import { salesOf } from '../products/productViews'
import { categoryOf, shopOf, shopWithAccess, type Merchant } from './merchantBook'

const OFF_SHELF = 2
const IN_REVIEW = 4
/**
 * The index is the status code, so the order matters: 2 gives 已下架 and 4 gives 审核中. A new status
 * needs its text at the same position.
 */
const STATUS_TEXTS = ['草稿', '已上架', '已下架', '已售罄', '审核中']

/** The shop's own products, if the platform has opened the page for them. */
export const myProducts = partOf(products, (call) => ({
  merchantId: shopWithAccess(call, 'product').merchantId,
}))

/** The platform decides about prices and sales status, unless it leaves them to the shop. */
export const rightsOf = ({ grant }: Merchant) => ({
  priceEditable: grant.priceControl === 'MERCHANT',
  onlineEditable: grant.onlineControl === 'MERCHANT',
})

/**
 * Adds to the record what it doesn't hold itself: the shop's rights, the status as text and the
 * sales figures. The cover is left out of `images`, because setContent stores it in the gallery
 * too and would put it in front again when the form is sent back.
 */
export function productView(product: Product, call: Call): MerchantSectionProduct & { id: number } {
  const { productId, productName, subtitle, categoryCode, coverImage, images } = product
  const { brief, detailContent, status, viewCount } = product
  return {
    id: productId,
    productId,
    productName,
    subtitle,
    categoryCode,
    coverImage,
    brief,
    detailContent,
    status,
    viewCount,
    ...rightsOf(shopOf(call)),
    images: images.filter((one) => one !== coverImage),
    statusText: STATUS_TEXTS[status],
    ...salesOf(call.scope, product),
  }
}

export const listOptions: ListOptions<Product> = {
  search: ['productName'],
  filterBy: ['status'],
  order: by('sortOrder'),
}

/** A shop has only one category, and so only one section. */
export function groupedProducts(call: Call) {
  const shop = shopWithAccess(call, 'product')
  // Filters before building the views, so sales are worked out just for products that match. All
  // counts below therefore describe the filtered list: with a filter for OFF_SHELF, `online` is 0.
  const items = filtered(myProducts(call).all(), call, listOptions).map((product) =>
    productView(product, call),
  )
  const online = items.filter(({ status }) => status === ON_SHELF).length
  const section: MerchantProductSection = {
    categoryCode: shop.categoryCode,
    categoryName: categoryOf(shop)?.name,
    count: items.length,
    onlineCount: online,
    items,
  }
  return { sections: [section], total: items.length, online, merchantName: shop.merchantName }
}

export function setPrice(call: Call): void {
  if (!rightsOf(shopWithAccess(call, 'product')).priceEditable) refuse('本店定价权由平台统一管理')
  const { productId, skuId, price } = call.read({
    productId: idIn(myProducts),
    skuId: optional(id),
    price: withMessage('售价应为大于 0 的金额，最多两位小数', yuan),
  })
  if (!price || price > PRODUCT_PRICE_MAX) refuse(`售价应大于 0，且不超过 ${PRODUCT_PRICE_MAX} 元`)
  const all = skusOf(call.scope, myProducts(call).get(productId))
  // Without a `skuId` the price applies to each specification of the product. An id that belongs
  // to another product matches nothing here and is refused below.
  const priced = all.filter((sku) => !skuId || sku.skuId === skuId)
  if (!priced.length) refuse('该商品还没有规格，请联系平台添加')
  // Prices are entered in yuan but stored in whole cents. Rounding is needed because 19.99 * 100
  // gives 1998.9999999999998, which has to become 1999.
  const priceCent = Math.round(price * 100)
  // Checks the new price on copies of all specifications before it changes the first one. In a
  // single loop, a refusal at the second would leave the first already repriced.
  for (const sku of priced) checkPrice({ ...sku, priceCent })
  for (const sku of priced) sku.priceCent = priceCent
}

export function setShelf(call: Call): void {
  if (!rightsOf(shopWithAccess(call, 'product')).onlineEditable) refuse('本店商品上下架由平台统一管控')
  const { productId, status } = call.read({
    productId: idIn(myProducts),
    status: oneOf([ON_SHELF, OFF_SHELF]),
  })
  const product = myProducts(call).get(productId)
  if (product.status === IN_REVIEW) refuse('商品正在审核，通过后才能上下架')
  // Has to run before the assignment, while the product still has its old status.
  checkShelf(call.scope, product, status)
  product.status = status
}

/** Also accepts the product's current pictures from other servers, because the form sends them back. */
const productPicture: Reader<string> = (value, name, call) => {
  // The product comes from the same call that is being read, so a picture is compared with that
  // product's own cover and gallery. A new value has to pass pictureAddress.
  const { coverImage, images } = recordFrom(myProducts, call)
  return [coverImage, ...images].find((picture) => picture === value) ?? pictureAddress(value, name, call)
}

const content = {
  subtitle: optional(text(200), ''),
  coverImage: optional(productPicture, ''),
  images: arrayOf(productPicture, 60),
  brief: optional(withMessage('一句话卖点最多 200 个字', text(200))),
  // The visitor app shows it as plain text, without tags.
  detailContent: optional(withMessage('详情正文最多 20000 个字', untrimmedText(1, 20_000)), ''),
}

export function setContent(call: Call): void {
  const values = call.read(content)
  // The cover is always the first picture of the gallery.
  const images = [values.coverImage, ...values.images].filter(Boolean)
  // `images` comes last to replace the list from the form with the one that starts with the cover.
  // An empty cover was filtered out above, so the gallery then starts with the first other
  // picture.
  Object.assign(recordFrom(myProducts, call), values, { images })
}
