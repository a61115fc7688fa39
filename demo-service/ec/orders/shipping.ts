import { fromTable } from '../../../src/core/records/common'
import { EC_ORDER_STATUS } from '../../../src/core/records/ec/orders'
import { allow, signedIn, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { matching, optional, saying, text } from '../../core/input'
import { named } from '../../core/kept'
import { refuse } from '../../core/refusal'
import { merchants, sendsItself, shopWith } from '../merchants/merchantBook'
import { COURIERS, traceOf } from './parcels'
import { linesFor, parcelsOf, receiverOf, stateOf } from './orderState'
import { isSent, myShopOrders, SHOP_STATUS, shopOrders } from './shopOrders'

const SHIPPERS = ['MERCHANT', 'ec:order:verify'] as const

const shipment = {
  orderNo: saying('请输入订单号', text(40)),
  companyCode: optional(text(40)),
  company: optional(text(40)),
  trackingNo: saying('运单号只能是 4 至 30 位字母、数字和短横线', matching(/^[A-Za-z\d-]{4,30}$/)),
  receiver: optional(text(40)),
  phone: optional(text(20)),
  address: optional(text(200)),
}

/** A merchant sends its own goods; the office the park's, and those of shops that have no page to do it. */
function sendersFor(call: Call): Array<number | null> {
  if (!call.may('ec:order:verify')) return [shopWith(call, 'order').merchantId]
  const others = merchants(call).where((shop) => !sendsItself(shop))
  return [null, ...others.map(({ merchantId }) => merchantId)]
}

function ship(call: Call): void {
  const { scope } = call
  const senders = sendersFor(call)
  const given = call.read(shipment)
  const order = shopOrders(scope).get(given.orderNo)
  const part = linesFor(order, 'read', senders)
  const isOffice = call.may('ec:order:verify')
  if (!isOffice && !part.length) refuse('订单不存在')
  if (!part.some(isSent)) {
    refuse(isOffice && order.lines.some(isSent) ? '订单里的商品由商家自行发货' : '订单里没有需要寄送的商品')
  }
  const { status } = stateOf(scope, order, part.filter(isSent))
  if (status !== SHOP_STATUS.toShip) refuse(`订单${fromTable(EC_ORDER_STATUS, status)}，不能发货`)

  const company = given.companyCode ?? given.company ?? refuse('请选择物流公司')
  const known = receiverOf(scope, order)
  const parcel = {
    company: COURIERS.find(({ code }) => code === company)?.name ?? company,
    trackingNo: given.trackingNo,
    receiver: {
      name: given.receiver ?? known?.name ?? order.buyerName,
      phone: given.phone ?? known?.phone ?? order.buyerPhone,
      address: given.address ?? known?.address ?? refuse('买家还没有收货地址，不能发货'),
    },
    time: scope.now(),
  }
  for (const line of linesFor(order, 'send', senders)) line.parcel = parcel
}

/** The buyer and the order centre may follow a parcel. */
function track(call: Call) {
  const order = named(call.may('ec:order:verify') ? shopOrders : myShopOrders, call)
  const parcels = parcelsOf(order.lines)
  if (!parcels.length) refuse('暂无物流信息')
  return traceOf(order.orderNo, parcels, call.scope.now())
}

export const shippingArea: Area = {
  'GET /api/v1/ec/logistics/company/list': allow(SHIPPERS, () => COURIERS),
  'POST /api/v1/ec/logistics/ship': allow(SHIPPERS, ship),
  'GET /api/v1/ec/logistics/track/{orderNo}': signedIn(track),
}
