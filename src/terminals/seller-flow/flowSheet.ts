import { formatDateTime } from '@/core/lib/dates'
import { yuanOf } from '@/core/lib/money'
import type { TicketOrder } from '@/core/records/orders'

/** Converts an order to a row of the Excel file. The keys are the column headers. */
export const sheetRow = (order: TicketOrder) => ({
  订单号: order.orderNo,
  渠道: order.channelName,
  票型: order.ticketTypeName,
  张数: order.personCount,
  '实付(元)': order.amountYuan,
  '已退(元)': yuanOf(order.refundAmountCent),
  游玩日期: order.bookDate,
  时段: order.slot ?? '',
  状态: order.statusDesc,
  是否换票: order.exchanged ? '是' : '否',
  下单时间: formatDateTime(order.createTime),
})
