/*
 * Serves the office's product and SKU management. Two screens with separate rights share the same
 * handlers and differ mainly in the field table that they pass to add and change. A handler finds
 * its record, reads the input, runs the checks and writes last, so a refusal leaves the stored
 * data as it was. Tickets are products too, but their name, category, price and stock belong to
 * the ticket type, so the handlers refuse to change those here.
 */
import { PRODUCT_STATUS, type ProductSection } from '../../../src/core/records/ec/products'
import { allow, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import {
  codeIn,
  degrees,
  idIn,
  oneOf,
  optional,
  withMessage,
  sentAs,
  text,
  integer,
  yuan,
  type Fields,
  type Reader,
} from '../../core/input'
import { by, recordFrom, pageOf, recordOf } from '../../core/lists'
import { refuse } from '../../core/refusal'
import { modules } from '../appearance/looks'
import { merchants } from '../merchants/merchantBook'
import {
  categories,
  checkPrice,
  checkShelf,
  ON_SHELF,
  products,
  skus,
  skusOf,
  type Product,
  type Sku,
} from './productBook'
import { salesOf } from './productViews'

const TICKET = 'TICKET'
const inOrder = by('sortOrder')

/** A product with the field names of both office screens. */
function officeView(product: Product, { scope }: Call) {
  // The stored fields come first and the aliases after them, so each screen finds the id and
  // coordinates under the name it expects. A product without a merchant is labelled as the park's
  // own.
  const { productId, longitude, latitude, merchantId, status } = product
  return {
    ...product,
    ...salesOf(scope, product),
    id: productId,
    categoryName: categories(scope).find(product.categoryCode)?.categoryName,
    lng: longitude,
    lat: latitude,
    merchantName: merchantId ? merchants(scope).find(merchantId)?.merchantName : '平台自营',
    statusDesc: PRODUCT_STATUS[status as keyof typeof PRODUCT_STATUS],
  }
}

/**
 * Rounding is needed because decimal prices aren't exact in binary: 19.99 * 100 gives
 * 1998.9999999999998, which must be stored as 1999.
 */
const asCents: Reader<number> = (value, name, call) => Math.round(yuan(value, name, call) * 100)

const commonFields = {
  productName: withMessage('请填写商品名称，最多 60 字', text(60)),
  subtitle: optional(text(200), ''),
  categoryCode: codeIn(categories),
  coverImage: optional(text(500), ''),
  sortOrder: integer(),
  status: oneOf(PRODUCT_STATUS),
} as const

/**
 * The form sends yuan as "price", and the record keeps cents as priceCent: 18 becomes 1800. This
 * price counts only while the product has no SKU.
 */
const catalogueFields = { ...commonFields, priceCent: sentAs('price', optional(asCents)) }

/** 0 means that the park itself is the seller. */
const merchantId: Reader<number | null> = (value, name, call) =>
  ['', '0'].includes(String(value ?? '')) ? null : idIn(merchants)(value, name, call)

/**
 * There is no price among these fields, so saving from this screen leaves a stored priceCent
 * alone.
 */
const productFields = {
  ...commonFields,
  brief: optional(text(300)),
  detailContent: optional(text(20_000), ''),
  notice: optional(text(500)),
  address: optional(text(200)),
  longitude: withMessage('经度须为 -180 到 180 之间的数字', optional(degrees(180))),
  latitude: withMessage('纬度须为 -90 到 90 之间的数字', optional(degrees(90))),
  contactPhone: optional(text(30)),
  merchantId,
}

/**
 * Values for fields that a form may not send. Spreading copies only the reference to the images
 * array, so replace a product's gallery, as change does, and don't push into it.
 */
const DEFAULTS: Partial<Product> = {
  merchantId: null,
  images: [],
  refundRule: '使用前可退',
  detailContent: '',
  viewCount: 0,
}

/**
 * The shelf check runs before the product has an id, so no SKU can match it yet. A new product
 * sent with the on-shelf status is therefore refused: create it off the shelf, add a SKU, then
 * change the status.
 */
function add<T extends Partial<Product>>(call: Call, fields: Fields<T>) {
  const values = call.read(fields)
  if (values.categoryCode === TICKET) refuse('门票随票型上架，请到「票型设置」新增票型')
  const product = { ...DEFAULTS, ...values } as Product
  checkShelf(call.scope, product)
  return products(call).add(product)
}

/**
 * Both edit screens end here. All refusals come before Object.assign, which writes straight into
 * the stored record.
 */
function change<T extends Partial<Product>>(call: Call, fields: Fields<T>): void {
  const product = recordFrom(products, call)
  const values = call.read(fields)
  const { productName, categoryCode, coverImage = '' } = values
  // A ticket's form must send back the current name and the TICKET category unchanged; other
  // fields, such as the subtitle, may differ. A changed name wouldn't last anyway, since
  // products() copies the type's name back on its next call.
  if (product.ticketTypeId && (productName !== product.productName || categoryCode !== TICKET)) {
    refuse('门票的名称与分类取自票型，请到「票型设置」修改')
  }
  // The opposite case: an ordinary product can't be moved into the ticket category, as it has no
  // type to supply its price and stock.
  if (!product.ticketTypeId && categoryCode === TICKET) refuse('只有票型才能作为门票出售')
  // Tests the status about to be saved against the SKUs of the stored product.
  checkShelf(call.scope, product, values.status)
  // The cover is always the first picture of the gallery.
  const others = product.images.filter((one) => one !== product.coverImage && one !== coverImage)
  // With the old cover /old.jpg, the gallery [/old.jpg, /b.jpg] and the new cover /new.jpg, the
  // others are [/b.jpg] and the result is [/new.jpg, /b.jpg]. The filter drops an empty cover, so
  // the gallery never starts with a blank entry.
  const images = [coverImage, ...others].filter(Boolean)
  Object.assign(product, values, { images })
}

/**
 * Serves the status routes of both screens. Taking a product off the shelf needs no SKU; putting
 * it on does.
 */
function setStatus(call: Call): void {
  const product = recordFrom(products, call)
  const { status } = call.read({ status: oneOf(PRODUCT_STATUS) })
  checkShelf(call.scope, product, status)
  product.status = status
}

function remove(call: Call): void {
  const { productId, ticketTypeId } = recordFrom(products, call)
  // Deleting would have no lasting effect: products() adds a ticket again as long as its type
  // exists.
  if (ticketTypeId) refuse('门票随票型存在，不能单独删除；可以先下架')
  // The product's SKUs go first, so none is left pointing to a product that is gone.
  for (const sku of skus(call).where((one) => one.productId === productId)) skus(call).remove(sku.skuId)
  products(call).remove(productId)
}

/** Groups the products by category, in the order of the visitors' home page. */
function sections({ scope }: Call): ProductSection[] {
  const all = products(scope).all()
  const counts = (rows: Product[]) => ({
    total: rows.length,
    onSale: rows.filter(({ status }) => status === ON_SHELF).length,
  })
  const homeModules = modules(scope).all().sort(inOrder)
  // A category without a home page module gets the position just past the last one. It therefore
  // sorts behind all the others, and looking up that position finds no module.
  const positionOf = (code: string) => {
    const at = homeModules.findIndex(({ categoryCode }) => categoryCode === code)
    return at < 0 ? homeModules.length : at
  }
  // The order of the two sorts matters. Array sorting is stable, so categories with equal
  // positions, such as all those without a module, keep the sortOrder sequence from the first
  // sort.
  const grouped = categories(scope)
    .all()
    .sort(inOrder)
    .sort((a, b) => positionOf(a.categoryCode) - positionOf(b.categoryCode))
    .map(({ categoryCode, categoryName }) => {
      // Undefined for a category without a module; the section then uses the category's own name
      // and sets noModule. A module that is switched off still gives its name and place, and its
      // status shows that it is off.
      const module = homeModules[positionOf(categoryCode)]
      return {
        key: categoryCode,
        name: module?.moduleName ?? categoryName,
        categoryCode,
        noModule: !module,
        moduleEnabled: module?.status,
        ...counts(all.filter((product) => product.categoryCode === categoryCode)),
      }
    })
  // The leading entry counts all products directly rather than adding up the groups, so it
  // includes a product whose category isn't in the list.
  return [{ key: 'ALL', name: '全部商品', categoryCode: '', ...counts(all) }, ...grouped]
}

/**
 * Shared by adding and changing a SKU. A selling price of 0 passes asCents but is falsy, so the ||
 * refuses it. The original and cost prices may be left out, and a stock of 0 is valid.
 */
const skuPrices = {
  priceCent: sentAs(
    'price',
    withMessage(
      '售价必填且要大于 0，最多两位小数',
      (value, name, call) => asCents(value, name, call) || refuse(name),
    ),
  ),
  originalCent: sentAs(
    'originalPrice',
    withMessage('原价应为不小于 0 的金额，最多两位小数', optional(asCents)),
  ),
  costCent: sentAs('costPrice', withMessage('成本价应为不小于 0 的金额，最多两位小数', optional(asCents))),
  stock: withMessage('库存须为不小于 0 的整数', integer()),
} satisfies Partial<Fields<Sku>>

const skuName = withMessage('规格名称须为 1 到 60 字', text(60))

/**
 * The price check comes before the SKU is stored. A missing cost price counts as 0 there, so it
 * can't cause a refusal.
 */
function addSku(call: Call) {
  const { productId, ticketTypeId } = recordFrom(products, call)
  if (ticketTypeId) refuse('门票的价格与库存取自票型，不能另加规格')
  const sku = call.read({ skuName, ...skuPrices })
  checkPrice(sku)
  return skus(call).add({ ...sku, productId, status: 1 })
}

/**
 * Finds the SKU for changing or removing. Ticket SKUs are computed by skusOf and never stored, so
 * a ticket's id would merely look unknown; the check gives the real reason instead. A stored SKU
 * with the same id takes precedence.
 */
function requestedSku(call: Call): Sku {
  const { skuId } = call.params
  // A ticket's only SKU has the id of its product.
  if (!skus(call).find(skuId) && products(call).find(skuId)?.ticketTypeId) {
    refuse('门票的价格与库存取自票型，请到「票型设置」修改')
  }
  return skus(call).get(skuId)
}

function removeSku(call: Call): void {
  const { skuId, productId } = requestedSku(call)
  const product = products(call).get(productId)
  // Visitors buy SKUs, so a product on sale must keep at least one. Off the shelf, even the last
  // may go, and the product then falls back on its own price, if it has one.
  if (product.status === ON_SHELF && skusOf(call.scope, product).length === 1) {
    refuse('这是在售商品的最后一个规格，请先下架商品')
  }
  skus(call).remove(skuId)
}

/**
 * Leaving out the name keeps the current one, which checkPrice also needs for its message. A
 * refused price leaves the SKU untouched, because the assignment comes last. A stock of 0 is
 * saved, but the reply carries a warning.
 */
function changeSku(call: Call): { warn?: string } {
  const sku = requestedSku(call)
  const values = call.read({ skuName: optional(skuName, sku.skuName), ...skuPrices })
  checkPrice(values)
  Object.assign(sku, values)
  return sku.stock ? {} : { warn: '已保存；库存为 0，游客暂时买不到' }
}

export const productAdminArea: Area = {
  ...allow('ec:product:manage', {
    'GET /api/v1/ec/product/manage/page': pageOf(products, {
      search: ['productName', 'subtitle'],
      filterBy: ['status', 'categoryCode'],
      order: inOrder,
      view: officeView,
    }),
    'POST /api/v1/ec/product': (call) => add(call, catalogueFields),
    'PUT /api/v1/ec/product/{productId}': (call) => change(call, catalogueFields),
    'PUT /api/v1/ec/product/{productId}/status': setStatus,
    'DELETE /api/v1/ec/product/{productId}': remove,
  }),
  ...allow('ec:product:admin', {
    'GET /api/v1/ec/admin/product/sections': sections,
    'GET /api/v1/ec/admin/product/list': pageOf(products, {
      search: ['productName', 'brief', 'address', 'contactPhone'],
      filterBy: ['status', 'categoryCode'],
      order: inOrder,
      view: officeView,
    }),
    'GET /api/v1/ec/admin/product/{id}': recordOf(products, officeView),
    'POST /api/v1/ec/admin/product/save': (call) => {
      // One route both creates and edits: an id in the input selects the product to change, and
      // without one a product is added.
      if (call.input.id) change(call, productFields)
      else add(call, productFields)
    },
    'PUT /api/v1/ec/admin/product/status': setStatus,
    'POST /api/v1/ec/product/{productId}/sku': addSku,
    'PUT /api/v1/ec/sku/{skuId}': changeSku,
    'DELETE /api/v1/ec/sku/{skuId}': removeSku,
  }),
}
