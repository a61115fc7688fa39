import { expect, it } from 'vitest'
import { demoDestination, destinationOf, refusalOf } from './admission'
import { consoleEntry, consoleRegistry } from './registry'

it.each([
  ['an own page asked for', 'seller', { redirect: '/seller/orders' }, '/seller/orders'],
  ["another console's page", 'seller', { redirect: '/admin/dashboard' }, '/seller/sell'],
  ['a page of the unified entry', 'unified', { redirect: '/admin/ticket/type' }, '/admin/ticket/type'],
  ['no path at all', 'unified', { redirect: 'admin' }, '/home'],
  ["a demo account's page", 'unified', { redirect: undefined, wanted: '/cockpit' }, '/cockpit'],
])('after signing in, %s', (_name, key, asked, expected) => {
  expect(destinationOf(consoleEntry(key), { roleHome: '/home', ...asked })).toBe(expected)
})

it("keeps a demo account within this entry's console", () => {
  expect(demoDestination(consoleRegistry.admin, '/admin/report')).toBe('/admin/dashboard')
  expect(demoDestination(consoleRegistry.seller, '/seller/sell')).toBe('/seller/sell')
})

it.each([
  ['INSPECTOR', '当前账号角色为「检票员」，请改用「手持机 / 闸机核销端」入口。'],
  ['VISITOR', '当前账号角色为「VISITOR」。'],
  ['', '当前账号角色为「」。'],
])('tells the role %s where to go', (role, sentence) => {
  expect(refusalOf(consoleRegistry.cockpit, role)).toBe(`「领导驾驶舱」仅限 班长 登录；${sentence}`)
})
