import { safeLink } from '@/core/lib/link'
import { fromTable } from '@/core/records/common'
import { isSent, type MyOrderRow } from '@/core/records/ec/orders'
import { PRODUCT_TYPES } from '@/core/records/ec/products'

const SHOP_ORDER_PATH = '/ec/h5/order/'

/** Shop orders are paid and cancelled here; those of other services only lead to their own pages. */
export const isShopOrder = ({ detailUrl }: MyOrderRow): boolean => !!detailUrl?.startsWith(SHOP_ORDER_PATH)

/** The page of this app that shows the order. */
export function pageOf({ detailUrl }: MyOrderRow): string | undefined {
  const link = safeLink(detailUrl)
  return link?.startsWith('/') ? link : undefined
}

export const kindOf = ({ bizTypeName, productType }: MyOrderRow): string =>
  bizTypeName || fromTable(PRODUCT_TYPES, productType) || productType || '商品'

export function hintOf(row: MyOrderRow): string {
  if (isShopOrder(row)) return row.status === 0 ? '请在 15 分钟内完成支付' : (row.message ?? '')
  if (row.status === 8) return '该订单已取消'
  return row.status === 4 || row.status === 5 ? '服务已完成，可再次预订' : '点击查看详情'
}

/** Carrier and waybill number of a parcel on its way or arrived. */
export function shippingOf({ status, logisticsCompany, trackingNo }: MyOrderRow): string | undefined {
  if (!isSent(status) || !(logisticsCompany || trackingNo)) return undefined
  return `${logisticsCompany || '物流'} ${trackingNo ?? ''}`.trim()
}
