/*
 * Checks the texts and links that the order list derives from a row, without opening a page. Each
 * table changes a few fields of one minimal shop row, and together the cases fix which field wins
 * when several are set.
 */
import { expect, it } from 'vitest'
import type { MyOrderRow } from '@/core/records/ec/orders'
import { hintOf, kindOf, pageOf, shippingOf } from './orderRow'

/**
 * Status 0 means unpaid, so a case that names no status tests an unpaid order.
 */
const row = (fields: Partial<MyOrderRow>): MyOrderRow => ({
  bizType: 'SHOP',
  orderNo: 'EC1',
  status: 0,
  createTime: '',
  ...fields,
})
const SHOP = '/ec/h5/order/EC1'
const SHOW = '/ec/h5/my-bookings'

// Without a shop address a row counts as a booking. Its message is then ignored, and the hint
// depends on the status alone.
it.each([
  [{ detailUrl: SHOP, message: '备货中' }, '请在 15 分钟内完成支付'],
  [{ detailUrl: SHOP, status: 2, message: '备货中' }, '备货中'],
  [{ detailUrl: SHOP, status: 2 }, ''],
  [{ detailUrl: SHOW, message: '别显示' }, '点击查看详情'],
  [{ detailUrl: SHOW, status: 5 }, '服务已完成，可再次预订'],
  [{ status: 8 }, '该订单已取消'],
])('the hint of %j is "%s"', (fields, hint) => expect(hintOf(row(fields))).toBe(hint))

// The given name comes first, then the name from the table, then the unknown type as it is, and
// last the general word.
it.each([
  [{ bizTypeName: '演出', productType: 'TICKET' }, '演出'],
  [{ productType: 'PHYSICAL' }, '实物'],
  [{ productType: 'GROUP' }, 'GROUP'],
  [{}, '商品'],
])('the kind of %j is "%s"', (fields, kind) => expect(kindOf(row(fields))).toBe(kind))

// A tracking number alone is not enough: with status 2 nothing has been sent, so there is no line.
it.each([
  [{ status: 3, logisticsCompany: '顺丰', trackingNo: 'SF1' }, '顺丰 SF1'],
  [{ status: 4, trackingNo: 'SF1' }, '物流 SF1'],
  [{ status: 3 }, undefined],
  [{ status: 2, trackingNo: 'SF1' }, undefined],
])('the shipping line of %j is "%s"', (fields, line) => expect(shippingOf(row(fields))).toBe(line))

// The third address starts with a slash too, but names another host. The check for a leading slash
// in pageOf would accept it, so safeLink has to drop it before.
it.each([
  [SHOP, SHOP],
  [undefined, undefined],
  ['//elsewhere.example/ec', undefined],
  ['javascript:alert(1)', undefined],
])('the page of an order with the address %j is %j', (detailUrl, page) =>
  expect(pageOf(row({ detailUrl }))).toBe(page),
)
