/*
 * The columns of each report, for the screen, the printed page and the exported file. Their keys are the fields
 * of the report's rows.
 */

/**
 * `net` is sales minus refunds, `rate` the share of sold tickets that were checked, `percent` the row's share
 * of the total.
 */
export type ReportColumnType = 'dimension' | 'number' | 'money' | 'net' | 'rate' | 'percent'

export interface ReportColumn {
  key: string
  label: string
  type: ReportColumnType
  /** Minimum width in pixels. */
  width: number
  align: 'left' | 'center' | 'right'
  visible: boolean
  /** For prices and row numbers, which have no useful total. */
  unsummed?: boolean
}

const WIDTHS: Record<ReportColumnType, number> = {
  dimension: 110,
  number: 90,
  money: 120,
  net: 120,
  rate: 90,
  percent: 150,
}

export const reportColumn =
  (type: ReportColumnType) =>
  (key: string, label: string, more: Partial<ReportColumn> = {}): ReportColumn => ({
    key,
    label,
    type,
    width: WIDTHS[type],
    align: type === 'dimension' ? 'left' : 'right',
    visible: true,
    ...more,
  })

const text = reportColumn('dimension')
const count = reportColumn('number')
const money = reportColumn('money')
const net = reportColumn('net')
const rate = reportColumn('rate')
const percent = reportColumn('percent')

const wide = { width: 170 }
const price = money('priceCent', '票价', { width: 90, unsummed: true })

const checks = [
  count('checkQty', '核销量'),
  money('checkAmountCent', '核销总金额'),
  rate('checkRate', '核销率'),
  percent('pct', '占比'),
]

const sales = [
  count('qty', '售票量'),
  money('amountCent', '销售额'),
  money('refundCent', '退款额'),
  net('netCent', '净收入'),
  ...checks,
]

/** For the lists of single tickets, one row each. */
const ticketDetail = [
  text('ticketTypeName', '票型', { width: 130 }),
  text('orderNo', '订单号', wide),
  text('ticketNo', '票号', { width: 190 }),
  price,
  count('qty', '张数', { width: 64 }),
  text('payMethod', '支付方式', { width: 90 }),
  text('channelName', '渠道'),
  text('operatorName', '售票员', { width: 90 }),
  text('validFrom', '游玩开始日期', { width: 120 }),
  text('validUntil', '游玩结束时间', { width: 120 }),
  text('dealTime', '成交时间', wide),
  text('statusName', '票状态', { width: 80 }),
  text('checkTime', '核销时间', wide),
  text('holderName', '游客姓名', { width: 90 }),
  text('certNoMask', '游客证件号', wide),
  text('remark', '备注', { width: 120 }),
]

/** The same columns, with the gate's device before the time of the check. */
const checkDetail = ticketDetail.flatMap((column) =>
  column.key === 'checkTime' ? [text('checkDeviceName', '核销设备', { width: 130 }), column] : [column],
)

export const REPORT_COLUMN_SETS = {
  day: [text('date', '日期'), ...sales],
  ticketType: [
    text('ticketTypeName', '票型', { width: 150 }),
    count('qty', '售票量'),
    money('amountCent', '销售额'),
    ...checks,
  ],
  channel: [text('channelName', '渠道'), ...sales],
  shift: [
    count('seq', '序号', { width: 60, align: 'center', unsummed: true }),
    text('date', '日期'),
    text('shiftNo', '班次', { width: 130 }),
    text('shiftName', '班次名称', { width: 90 }),
    text('operatorName', '销售人员', { width: 90 }),
    text('staffNo', '工号', { width: 90 }),
    count('qty', '销量', { width: 80 }),
    text('ticketTypeNames', '门票类型', { width: 200 }),
    money('amountCent', '销售金额'),
    count('refundQty', '退票张数'),
    money('refundCent', '退票金额'),
    count('checkQty', '核销张数'),
    money('checkAmountCent', '核销总金额'),
    rate('checkRate', '核销率'),
    net('netCent', '净收入小计'),
    text('remark', '备注', { width: 120 }),
  ],
  agency: [
    text('agencyName', '旅行社', { width: 160 }),
    text('shortCode', '编码'),
    count('qty', '售卖数量'),
    money('settleAmountCent', '结算金额'),
    text('lastSettleTime', '最近结算时间', wide),
    money('creditLimitCent', '授信额度'),
    money('usedCreditCent', '已用额度'),
    money('remainingCent', '剩余额度'),
    percent('pct', '结算额占比'),
  ],
  ota: [
    text('channelName', '渠道'),
    text('channelCode', '渠道编码'),
    text('saleDate', '销售日期'),
    count('qty', '数量'),
    money('amountCent', '金额'),
    percent('pct', '销售额占比'),
  ],
  saleDetail: ticketDetail,
  saleType: [
    text('ticketTypeName', '票型', { width: 150 }),
    price,
    count('qty', '张数'),
    money('amountCent', '售票金额'),
    count('checkQty', '核销人数'),
    count('refundQty', '退票人数'),
    money('refundCent', '退票金额'),
  ],
  checkDetail,
  checkType: [
    text('ticketTypeName', '票种', { width: 150 }),
    price,
    count('qty', '张数'),
    money('amountCent', '检票金额'),
  ],
} satisfies Record<string, ReportColumn[]>

export type ReportSet = keyof typeof REPORT_COLUMN_SETS

/** The field from which the `percent` column is calculated. */
export const shareFieldOf = (kind: string): string => (kind === 'agency' ? 'settleAmountCent' : 'amountCent')
