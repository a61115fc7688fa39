/*
 * Answers guests who look for tickets in the shop: what is on sale, what one booking needs, and
 * how much of a ticket type is left on each day. An item on sale joins a shop product, which gives
 * the name and cover, with its ticket type, which gives price, validity and stock. `saleItem`
 * makes this join for both the list and the booking page, so they agree on stock and on why a
 * ticket can't be bought. `leftFor` decides the stock for the calendar as well as for the items.
 */
import { PASS_VALID_TYPES } from '../../../src/core/records/annualPasses'
import type { TicketCardOffer, TicketSaleItem } from '../../../src/core/records/ec/tickets'
import { passOnSale } from '../../annualPasses/passBook'
import { guests, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import type { Scope } from '../../core/world'
import { needsHolders } from '../../orders/ticketSales'
import { scenicAreas } from '../../scenic/scenicAreas'
import { leftOf, quotaOf } from '../../stock/quotas'
import { ticketTypes, validityDesc, type TypeRecord } from '../../tickets/ticketTypes'
import { isEntryOver } from '../orders/checkout'
import { soldOf } from '../orders/shopSales'
import { isOffered, products, type Product } from '../products/productBook'

const SALE_DAYS = 14
/**
 * Inclusive: 50 left shows the tag with the number, 51 doesn't, and neither does 0.
 */
const FEW_LEFT = 50

const typeOf = (scope: Scope, product: Product) => ticketTypes(scope).find(product.ticketTypeId)

/**
 * The `typeOf(...)!` calls below rely on this filter, which keeps out products without a ticket
 * type.
 */
const ticketProducts = (scope: Scope) =>
  products(scope).where((product) => !!product.ticketTypeId && isOffered(scope, product))

/**
 * A day that is past, or whose entry has ended, has nothing left whatever its quota says. The
 * dates are compared as strings, year first.
 */
const leftFor = (scope: Scope, type: TypeRecord, date: string): number =>
  date < scope.day() || isEntryOver(scope, type, date) ? 0 : leftOf(scope, type, date)

function saleItem(scope: Scope, product: Product, date: string): TicketSaleItem {
  const type = typeOf(scope, product)!
  const stockLeft = leftFor(scope, type, date)
  // Asked again because a stock of 0 doesn't tell why. If entry is over, `stockLeft` becomes null
  // and the reason says so; a day that is merely sold out keeps 0 and the other reason.
  const closed = isEntryOver(scope, type, date)
  const soldOutReason = stockLeft > 0 ? undefined : '当日已售罄'
  return {
    productId: product.productId,
    name: product.productName,
    scenicName: scenicAreas(scope).find(type.scenicId)?.name,
    coverImage: product.coverImage,
    validityTypeDesc: validityDesc(type),
    tags: [
      needsHolders(scope, type, date) ? '实名制' : '免实名',
      '可退',
      ...(stockLeft > 0 && stockLeft <= FEW_LEFT ? [`仅剩 ${stockLeft} 张`] : []),
    ],
    stockLeft: closed ? null : stockLeft,
    salesCount: soldOf(scope, product),
    priceYuan: type.priceCent / 100,
    sellable: stockLeft > 0,
    unavailableReason: closed ? '今天已停止入园' : soldOutReason,
  }
}

const ORDERS: Record<string, (a: TicketSaleItem, b: TicketSaleItem) => number> = {
  priceAsc: (a, b) => a.priceYuan - b.priceYuan,
  priceDesc: (a, b) => b.priceYuan - a.priceYuan,
  // Best-selling first; an item without a count ranks as 0.
  sales: (a, b) => (b.salesCount ?? 0) - (a.salesCount ?? 0),
}

/** Only the annual pass that visitors can buy online. Cards of the ticket window have other prices. */
function cardOffers(scope: Scope): TicketCardOffer[] {
  const pass = passOnSale(scope)
  // Without a pass on sale the list of cards is empty.
  if (!pass) return []
  return [
    {
      ticketTypeId: pass.id,
      name: pass.productName,
      validityTypeDesc: PASS_VALID_TYPES[pass.validType],
      maxMembers: pass.maxMembers,
      priceYuan: pass.priceCent / 100,
    },
  ]
}

function saleList({ scope, query }: Call) {
  const onSale = ticketProducts(scope)
  // Starts with today at offset 0 and ends at offset 13. `left` adds up the stock of all products,
  // so a day is sellable as soon as one of them is.
  const calendar = Array.from({ length: SALE_DAYS }, (_, offset) => {
    const date = scope.day(offset)
    const left = onSale.reduce((sum, product) => sum + leftFor(scope, typeOf(scope, product)!, date), 0)
    return { date, left, sellable: left > 0 }
  })
  // An empty `date` counts as missing, hence `||`. The choice falls on the first sellable day, so
  // visitors don't land on a sold-out today; if no day of the calendar is sellable, it is today
  // after all.
  const date = query.date || calendar.find((day) => day.sellable)?.date || scope.day()
  const tickets = onSale.map((product) => saleItem(scope, product, date))
  // An unknown or missing `sort` finds no function, and the tickets keep the order of the
  // products. Sorting in place is harmless, as `tickets` was just built for this call.
  const order = ORDERS[query.sort ?? '']
  return {
    date,
    calendar,
    tickets: order ? tickets.sort(order) : tickets,
    cards: cardOffers(scope),
  }
}

function bookContext({ scope, query }: Call) {
  const product = products(scope).get(query.productId)
  // Falls back to today, not to the first sellable day as the list does, so a page that follows
  // the list should pass the date on.
  const date = query.date || scope.day()
  // Fetched with `get` before `saleItem` runs, because that function takes the existence of the
  // type for granted.
  const type = ticketTypes(scope).get(product.ticketTypeId)
  const item = saleItem(scope, product, date)
  return {
    ...item,
    productName: item.name,
    ticketTypeId: type.ticketTypeId,
    needRealname: needsHolders(scope, type, date) ? 1 : 0,
    merchantId: product.merchantId,
  }
}

function typeCalendar({ scope, query }: Call) {
  const { scenicId, ticketTypeId } = ticketTypes(scope).get(query.ticketTypeId)
  // Both bounds are inclusive and can only narrow the 62 days from today. A missing `from` becomes
  // an empty string, which sorts before any date, and a missing `to` becomes '9999', which sorts
  // after them.
  return Array.from({ length: 62 }, (_, offset) => scope.day(offset))
    .filter((date) => date >= (query.from ?? '') && date <= (query.to ?? '9999'))
    .map((date) => ({ date, ...quotaOf(scope, { scenicId, ticketTypeId, date }) }))
}

export const ticketShopArea: Area = guests({
  'GET /api/v1/ec/ticket/sale-list': saleList,
  'GET /api/v1/ec/ticket/book-context': bookContext,
  'GET /api/v1/ec/ticket/type-calendar': typeCalendar,
})
