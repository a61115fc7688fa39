/*
 * Runs `classifyCode` on a table of texts and compares the whole result, so that a wrong field and
 * a wrongly changed value both fail.
 */
import { expect, it } from 'vitest'
import { classifyCode } from './classifyCode'

it.each([
  ['TP1.W27030900001.Xy-_z', 'qrcode', 'TP1.W27030900001.Xy-_z'],
  [' TP1.W2703\t0900001.a\r\n', 'qrcode', 'TP1.W27030900001.a'],
  ['tp1.w27030900001.a', 'orderNo', 'tp1.w27030900001.a'],
  ['TK20270309', 'ticketNo', 'TK20270309'],
  ['tkW27030900001-2', 'ticketNo', 'tkW27030900001-2'],
  ['TK2027', undefined],
  ['10000000000', 'phone', '10000000000'],
  ['1380000000', 'orderNo', '1380000000'],
  ['11010519900307002x', 'idNo', '11010519900307002x'],
  ['110105900307002', 'orderNo', '110105900307002'],
  ['ab20270309', 'orderNo', 'AB20270309'],
  ['abcd20270309', 'orderNo', 'abcd20270309'],
  ['1234567', undefined],
  ['  \n ', undefined],
])('%j is classified as %s', (text, field, value?) => {
  // Rows with only two entries leave `value` and `field` undefined, so undefined is expected
  // instead of an object.
  expect(classifyCode(text)).toEqual(field && { field, value })
})
