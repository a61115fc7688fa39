/* Groups of visitors for the analysis. Area, gender and age follow from the holder's ID number, else the buyer's. */
import type { ReportRow } from '../../src/core/records/reports'
import type { Order, Ticket } from '../orders/orderBook'
import { channelName } from '../tickets/channels'

const UNKNOWN = '未知'

/** The provinces by the first two digits of an ID number. */
const REGIONS: Record<string, Record<string, string>> = {
  华北: { 11: '北京', 12: '天津', 13: '河北', 14: '山西', 15: '内蒙古' },
  东北: { 21: '辽宁', 22: '吉林', 23: '黑龙江' },
  华东: { 31: '上海', 32: '江苏', 33: '浙江', 34: '安徽', 35: '福建', 36: '江西', 37: '山东' },
  华中: { 41: '河南', 42: '湖北', 43: '湖南' },
  华南: { 44: '广东', 45: '广西', 46: '海南' },
  西南: { 50: '重庆', 51: '四川', 52: '贵州', 53: '云南', 54: '西藏' },
  西北: { 61: '陕西', 62: '甘肃', 63: '青海', 64: '宁夏', 65: '新疆' },
  港澳台: { 71: '台湾', 81: '香港', 82: '澳门' },
}
const AREAS = new Map(
  Object.entries(REGIONS).flatMap(([region, provinces]) =>
    Object.entries(provinces).map(([areaCode, areaName]) => [areaCode, { areaCode, areaName, region }]),
  ),
)

const AGE_BANDS: Array<[below: number, name: string]> = [
  [7, '0–6 岁'],
  [18, '7–17 岁'],
  [30, '18–29 岁'],
  [45, '30–44 岁'],
  [60, '45–59 岁'],
  [Infinity, '60 岁及以上'],
]

const idOf = (order: Order, ticket: Ticket) => ticket.holderIdNo || order.buyerIdNo
const isId = (idNo: string) => /^\d{17}[\dX]$/.test(idNo)

export const areaOf = (order: Order, ticket: Ticket) =>
  AREAS.get(idOf(order, ticket).slice(0, 2)) ?? { areaCode: '', areaName: UNKNOWN, region: UNKNOWN }

function genderOf(order: Order, ticket: Ticket): string {
  const idNo = idOf(order, ticket)
  if (!isId(idNo)) return UNKNOWN
  return Number(idNo[16]) % 2 ? '男' : '女'
}

function ageBandOf(order: Order, ticket: Ticket): string {
  const idNo = idOf(order, ticket)
  if (!isId(idNo)) return UNKNOWN
  const age = Number(order.bookDate.slice(0, 4)) - Number(idNo.slice(6, 10))
  return AGE_BANDS.find(([below]) => age < below)![1]
}

export interface VisitorGroup {
  /** The name of the group to which a ticket belongs. */
  nameOf: (order: Order, ticket: Ticket) => string
  /** The fields that identify the group in a report row. */
  fields: (name: string, order: Order, ticket: Ticket) => ReportRow
}

const byType: VisitorGroup = {
  nameOf: (order) => order.ticketTypeName,
  fields: (ticketTypeName, { ticketTypeId }) => ({ ticketTypeId, ticketTypeName }),
}

/** The groups of each dimension except time, whose groups depend on the granularity. */
export const visitorGroups = {
  ticketType: byType,
  saleCheck: byType,
  area: {
    nameOf: (order, ticket) => areaOf(order, ticket).areaName,
    fields: (_name, order, ticket) => areaOf(order, ticket),
  },
  gender: { nameOf: genderOf, fields: (genderName) => ({ genderName }) },
  age: { nameOf: ageBandOf, fields: (ageBandName) => ({ ageBandName }) },
  channel: {
    nameOf: (order) => channelName(order.channel),
    fields: (name, { channel }) => ({ channel, channelName: name }),
  },
} satisfies Record<string, VisitorGroup>
