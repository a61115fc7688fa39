/*
 * Ships the goods of shop orders and shows where their parcels are. Shipping first settles which
 * sellers the caller may act for, then picks their lines from the order, checks that these wait to
 * be shipped and stores a parcel on them. Tracking reads the parcels back from the lines of an
 * order that the caller may see.
 */
import { fromTable } from '../../../src/core/records/common'
import { EC_ORDER_STATUS } from '../../../src/core/records/ec/orders'
import { allow, signedIn, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { matching, optional, withMessage, text } from '../../core/input'
import { recordFrom } from '../../core/lists'
import { refuse } from '../../core/refusal'
import { merchants, canShip, shopWithAccess } from '../merchants/merchantBook'
import { COURIERS, traceOf } from './parcels'
import { linesFor, parcelsOf, receiverOf, stateOf } from './orderState'
import { needsShipping, myShopOrders, EC_ORDER_STATUS_CODES, shopOrders } from './shopOrders'

const SHIPPERS = ['MERCHANT', 'ec:order:verify'] as const

const shipment = {
  orderNo: withMessage('请输入订单号', text(40)),
  companyCode: optional(text(40)),
  company: optional(text(40)),
  trackingNo: withMessage('运单号只能是 4 至 30 位字母、数字和短横线', matching(/^[A-Za-z\d-]{4,30}$/)),
  receiver: optional(text(40)),
  phone: optional(text(20)),
  address: optional(text(200)),
}

/** Merchants ship their own goods. The office ships the park's, and those of shops that can't do it themselves. */
function sendersFor(call: Call): Array<number | null> {
  // A null stands for the park's own goods, which have no merchant. Without the office's right,
  // the list holds just the caller's own shop.
  if (!call.hasRight('ec:order:verify')) return [shopWithAccess(call, 'order').merchantId]
  const others = merchants(call).where((shop) => !canShip(shop))
  return [null, ...others.map(({ merchantId }) => merchantId)]
}

function ship(call: Call): void {
  const { scope } = call
  const senders = sendersFor(call)
  const request = call.read(shipment)
  const order = shopOrders(scope).get(request.orderNo)
  const part = linesFor(order, 'read', senders)
  const isOffice = call.hasRight('ec:order:verify')
  if (!isOffice && !part.length) refuse('订单不存在')
  if (!part.some(needsShipping)) {
    refuse(
      isOffice && order.lines.some(needsShipping) ? '订单里的商品由商家自行发货' : '订单里没有需要寄送的商品',
    )
  }
  // The state is asked for just these senders' goods that need shipping, because other lines of
  // the order can be at a different stage.
  const { status } = stateOf(scope, order, part.filter(needsShipping))
  if (status !== EC_ORDER_STATUS_CODES.toShip) refuse(`订单${fromTable(EC_ORDER_STATUS, status)}，不能发货`)

  // A code wins over a typed name. A value that matches no code in `COURIERS` is stored as it was
  // given.
  const company = request.companyCode ?? request.company ?? refuse('请选择物流公司')
  const savedReceiver = receiverOf(scope, order)
  // Each field of the receiver falls back by itself: the request, then the saved receiver, then
  // the buyer. The address has no buyer's value to fall back on, so without one the request is
  // refused.
  const parcel = {
    company: COURIERS.find(({ code }) => code === company)?.name ?? company,
    trackingNo: request.trackingNo,
    receiver: {
      name: request.receiver ?? savedReceiver?.name ?? order.buyerName,
      phone: request.phone ?? savedReceiver?.phone ?? order.buyerPhone,
      address: request.address ?? savedReceiver?.address ?? refuse('买家还没有收货地址，不能发货'),
    },
    time: scope.now(),
  }
  // This comes after all the checks, so a refused request leaves the lines unchanged. The lines
  // share one parcel object.
  for (const line of linesFor(order, 'send', senders)) line.parcel = parcel
}

/** Buyers can track their own parcels, the order centre all of them. */
function track(call: Call) {
  const order = recordFrom(call.hasRight('ec:order:verify') ? shopOrders : myShopOrders, call)
  const parcels = parcelsOf(order.lines)
  if (!parcels.length) refuse('暂无物流信息')
  return traceOf(order.orderNo, parcels, call.scope.now())
}

export const shippingArea: Area = {
  'GET /api/v1/ec/logistics/company/list': allow(SHIPPERS, () => COURIERS),
  'POST /api/v1/ec/logistics/ship': allow(SHIPPERS, ship),
  'GET /api/v1/ec/logistics/track/{orderNo}': signedIn(track),
}
