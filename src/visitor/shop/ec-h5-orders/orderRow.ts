import { safeLink } from '@/core/lib/link'
import { fromTable } from '@/core/records/common'
import { isShippedStatus, EC_ORDER_STATUS_CODES, type MyOrderRow } from '@/core/records/ec/orders'
import { PRODUCT_TYPES } from '@/core/records/ec/products'

const SHOP_ORDER_PATH = '/ec/h5/order/'

/** Only shop orders can be paid and cancelled here. Bookings of other services link to their own pages. */
export const isShopOrder = ({ detailUrl }: MyOrderRow): boolean => !!detailUrl?.startsWith(SHOP_ORDER_PATH)

/** The page of this app that shows the order. */
export function pageOf({ detailUrl }: MyOrderRow): string | undefined {
  const link = safeLink(detailUrl)
  return link?.startsWith('/') ? link : undefined
}

export const kindOf = ({ bizTypeName, productType }: MyOrderRow): string =>
  bizTypeName || fromTable(PRODUCT_TYPES, productType) || productType || '商品'

export function hintOf(row: MyOrderRow): string {
  if (isShopOrder(row))
    return row.status === EC_ORDER_STATUS_CODES.unpaid ? '请在 15 分钟内完成支付' : (row.message ?? '')
  if (row.status === EC_ORDER_STATUS_CODES.cancelled) return '该订单已取消'
  const isUsed = row.status === EC_ORDER_STATUS_CODES.done || row.status === EC_ORDER_STATUS_CODES.verified
  return isUsed ? '服务已完成，可再次预订' : '点击查看详情'
}

/** Courier and tracking number of a parcel that was sent. */
export function shippingOf({ status, logisticsCompany, trackingNo }: MyOrderRow): string | undefined {
  if (!isShippedStatus(status) || !(logisticsCompany || trackingNo)) return undefined
  return `${logisticsCompany || '物流'} ${trackingNo ?? ''}`.trim()
}
