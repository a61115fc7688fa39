/*
 * Calls the reports through the client's API and checks that figures computed in different ways
 * agree. Most tests load several reports for the same period and compare their column totals,
 * since the period moves with the current day and fixed numbers wouldn't last. The others cover
 * the exported file and the right to export. Each test signs in with `callAs` before it asks for a
 * report.
 */
import { describe, expect, it } from 'vitest'
import { orderBook } from '#demo/orders/orderBook'
import { callAs } from '#testing'
import { reportApi } from '@/core/api/reports'
import { formatDate } from '@/core/lib/dates'
import { moveDay } from '@/core/lib/calendar'
import { yuanOf } from '@/core/lib/money'
import { REPORT_DIMENSIONS, type ReportRow } from '@/core/records/reports'

const to = formatDate()
/**
 * Both ends are included, so this covers 31 days up to today.
 */
const month = { from: moveDay(to, -30), to }
/**
 * A missing column counts as 0. Two reports that both lack a column would therefore seem to agree.
 */
const total = (rows: ReportRow[] | undefined, key: string) =>
  (rows ?? []).reduce((sum, row) => sum + Number(row[key] ?? 0), 0)

it('shows the same totals in every report', async () => {
  await callAs('manager')
  const [days, types, channels, sold, checked, sales, checks] = await Promise.all([
    reportApi.report('day', month).then((reply) => reply?.rows),
    reportApi.report('ticketType', month).then((reply) => reply?.ticketTypeStructure),
    reportApi.report('channel', month).then((reply) => reply?.channelStructure),
    reportApi.saleByType(month).then((reply) => reply?.rows),
    reportApi.checkByType(month).then((reply) => reply?.rows),
    reportApi.saleDetail({ ...month, page: 1, size: 20 }),
    reportApi.checkDetail({ ...month, page: 1, size: 20 }),
  ])
  // Without this, an empty period would pass: all totals would be 0 and equal.
  expect(total(days, 'qty')).toBeGreaterThan(500)
  for (const key of ['qty', 'amountCent', 'refundCent', 'netCent', 'checkQty']) {
    // The key is part of the compared arrays so that a failure shows which column differs.
    expect([key, total(types, key), total(channels, key)]).toEqual([key, total(days, key), total(days, key)])
  }
  expect(total(sold, 'amountCent')).toBe(total(days, 'amountCent'))
  // The check report calls its value amountCent, while the daily report keeps it apart from sales
  // as checkAmountCent.
  expect(total(checked, 'amountCent')).toBe(total(days, 'checkAmountCent'))
  // A page holds 20 rows, but `total` counts all matches, so it can be compared with the ticket
  // counts.
  expect([sales?.total, checks?.total]).toEqual([total(days, 'qty'), total(days, 'checkQty')])
})

it('includes all window sales and refunds in the shift report, also those of today', async () => {
  await callAs('manager')
  const [channels, shifts] = await Promise.all([
    reportApi.report('channel', month).then((reply) => reply?.channelStructure),
    reportApi.shiftDetail(month).then((reply) => reply?.rows),
  ])
  const window = channels!.filter(({ channelName }) => channelName === '窗口售票')
  // Makes sure that there are window refunds to compare at all.
  expect(total(window, 'refundCent')).toBeGreaterThan(0)
  for (const key of ['qty', 'amountCent', 'refundCent', 'netCent'])
    expect([key, total(shifts, key)]).toEqual([key, total(window, key)])
})

it('divides an order between three provinces without losing a cent', async () => {
  const { world } = await callAs('manager')
  // Takes an order from the service's own book and changes it in place, so the reports requested
  // below see the new values.
  const order = orderBook(world.tenant(1)).orders.find(
    ({ payTime, tickets }) => payTime && tickets.length === 3,
  )!
  // The first two digits of an identity number stand for the province, so the three tickets fall
  // into three areas.
  for (const [index, area] of ['11', '31', '44'].entries())
    order.tickets[index]!.holderIdNo = `${area}0105199003070025`
  // This can't be divided evenly: three times 3333 is 9999, which leaves 2 cents to be assigned.
  order.amountCent = 10_001
  const day = { from: formatDate(order.payTime), to: formatDate(order.payTime) }
  const days = (await reportApi.report('day', day))?.rows
  const areas = (await reportApi.analysis({ ...day, dim: 'area', granularity: 'day' }))?.rows
  // Adding amounts in yuan can leave tiny floating-point errors. Rounding to whole cents removes
  // them without hiding a lost cent.
  expect(Math.round(total(areas, 'saleAmountYuan') * 100)).toBe(total(days, 'amountCent'))
})

it('shows the same check rates in the analysis as in the daily report', async () => {
  await callAs('manager')
  const week = { from: moveDay(to, -7), to: moveDay(to, -5) }
  const rows = (await reportApi.report('day', week))?.rows
  const analysis = await reportApi.analysis({ ...week, dim: 'time', granularity: 'day' })
  // Compares the arrays in order, so both reports must also list the days in the same sequence.
  expect(analysis?.rows?.map(({ checkRate }) => checkRate)).toEqual(rows?.map(({ checkRate }) => checkRate))
  // The rate of the whole period follows from the summed tickets. The mean of the daily rates
  // would differ when sales vary from day to day.
  const rate = (total(rows, 'checkQty') / total(rows, 'qty')) * 100
  // Precision 1 accepts a difference below 0.05, which allows for a rate rounded to one decimal.
  expect(analysis?.summary?.checkRate).toBeCloseTo(rate, 1)
})

it('shows the same figures in the cockpit as in the daily report, also for days without sales', async () => {
  await callAs('leader01')
  const days = (await reportApi.report('day', month))?.rows
  const wall = await reportApi.cockpit(month)
  const ticket = wall?.modules?.find(({ module }) => module === 'ticket')
  expect(ticket?.summary).toEqual({
    qty: total(days, 'qty'),
    checkQty: total(days, 'checkQty'),
    netCent: total(days, 'netCent'),
    amountYuan: yuanOf(total(days, 'amountCent')),
    refundYuan: yuanOf(total(days, 'refundCent')),
    netYuan: yuanOf(total(days, 'netCent')),
  })
  for (const key of ['qty', 'amountCent', 'netCent', 'checkQty'] as const)
    expect(ticket?.trend?.reduce((sum, day) => sum + day[key]!, 0)).toBe(total(days, key))

  // These days have no sales and cross the end of a month. The trend must still have a point for
  // each of them.
  const early = await reportApi.cockpit({ from: '2020-01-30', to: '2020-02-01' })
  expect(early?.modules?.[0]?.trend?.map(({ date, qty }) => [date, qty])).toEqual([
    ['2020-01-30', 0],
    ['2020-01-31', 0],
    ['2020-02-01', 0],
  ])
})

it('computes the sales and the used credit of partners from their orders', async () => {
  const service = await callAs('manager')
  // The period starts this early because the expected sums below are taken from the order book
  // without any limit on dates.
  const all = { from: '2020-01-01', to }
  const agencies = (await reportApi.agencySales(all))?.rows
  const platforms = (await reportApi.otaSales(all))?.rows
  const { orders } = orderBook(service.world.tenant(1))
  const amountOf = (list: typeof orders) =>
    list.reduce((sum, { amountCent, refundedCent }) => sum + amountCent - refundedCent, 0)
  expect(total(agencies, 'settleAmountCent')).toBe(amountOf(orders.filter(({ agencyId }) => agencyId)))
  // Used credit isn't tied to a period, so it can match the settled amount only when the report
  // covers all orders.
  expect(total(agencies, 'usedCreditCent')).toBe(total(agencies, 'settleAmountCent'))
  // Unpaid platform orders are left out here, as sales count from their payTime.
  expect(total(platforms, 'amountCent')).toBe(
    amountOf(orders.filter(({ channel, payTime }) => channel.startsWith('ota_') && payTime)),
  )
})

it.each(REPORT_DIMENSIONS.map(({ dim }) => dim))(
  'counts the same tickets in the analysis by %s as in the daily report',
  async (dim) => {
    await callAs('manager')
    // The analysis groups by week and the daily report by day. The totals must not depend on that.
    const query = { ...month, dim, granularity: 'week' } as const
    const [days, analysis, trend] = await Promise.all([
      reportApi.report('day', month).then((reply) => reply?.rows),
      reportApi.analysis(query),
      reportApi.analysisTrend({ ...query, metric: 'saleAmount', topN: 12 }),
    ])
    expect(total(analysis?.rows, 'saleQty')).toBe(total(days, 'qty'))
    expect(total(analysis?.rows, 'checkQty')).toBe(total(days, 'checkQty'))
    // Adds up all lines of the chart. The sum must reach the full sales even though `topN` is 12,
    // so nothing may be dropped for a dimension with more groups.
    const values = trend!.series!.flatMap((line) => line.values)
    // The chart is in yuan and the report in cents, hence the division by 100.
    expect(values.reduce((sum, value) => sum + value, 0)).toBeCloseTo(total(days, 'amountCent') / 100)
    expect(trend!.series!.every((line) => line.values.length === trend!.dates!.length)).toBe(true)
  },
)

describe('the exported file', () => {
  it('contains the selected columns in their order, and every row', async () => {
    await callAs('manager')
    // Asks for two columns in an order of its own, to show that the request decides the order in
    // the file.
    const { csv = '', rowCount } = (await reportApi.exportCsv({
      type: 'saleDetail',
      ...month,
      columns: 'priceCent,ticketNo',
    }))!
    const [header, first, ...rest] = csv.split('\r\n')
    expect(header).toBe('\uFEFF票价（元）,票号')
    expect(first).toMatch(/^\d+\.\d\d,TK/)
    // rowCount leaves out the header. The first row was taken out of `rest`, so it is added again.
    expect(rest.length + 1).toBe(rowCount)
  })

  it('is empty when nothing was sold', async () => {
    await callAs('manager')
    const past = { from: '2001-01-01', to: '2001-01-31' }
    expect(await reportApi.exportCsv({ type: 'day', ...past })).toMatchObject({ csv: '', rowCount: 0 })
  })

  it('with sales details is refused without the export permission', async () => {
    // This user may open the cockpit but lacks the export right. The daily report isn't a suitable
    // case here, because it is exempt from that check.
    await callAs('leader01')
    await expect(reportApi.exportCsv({ type: 'saleDetail', ...month })).rejects.toThrow('没有导出报表的权限')
  })
})
