/*
 * Checks the decisions around signing in with the real entries of the registry, so a changed home
 * page, role list or order of entries there can break these expectations.
 */
import { expect, it } from 'vitest'
import { demoDestination, destinationOf, refusalMessage } from './admission'
import { consoleEntry, consoleRegistry } from './registry'

// Row three needs `consoleOfRoute` to yield 'unified' for that path, as `destinationOf` makes no
// exception for this key. In row four, `home` is empty too, so `roleHome` is left.
it.each([
  ['the requested page of this console', 'seller', { redirect: '/seller/orders' }, '/seller/orders'],
  [
    'the home page, if another console’s page was requested',
    'seller',
    { redirect: '/admin/dashboard' },
    '/seller/sell',
  ],
  [
    'any requested page, from the unified login page',
    'unified',
    { redirect: '/admin/ticket/type' },
    '/admin/ticket/type',
  ],
  ['the home page, if the requested path is invalid', 'unified', { redirect: 'admin' }, '/home'],
  ['the page of a demo account', 'unified', { redirect: undefined, demoPage: '/cockpit' }, '/cockpit'],
])('signing in opens %s', (_name, key, request, expected) => {
  expect(destinationOf(consoleEntry(key), { roleHome: '/home', ...request })).toBe(expected)
})

it('a demo account opens its own page only if that belongs to the console of the login page', () => {
  // Starting with `/admin/` isn't enough to belong to the admin console.
  expect(demoDestination(consoleRegistry.admin, '/admin/report')).toBe('/admin/dashboard')
  expect(demoDestination(consoleRegistry.seller, '/seller/sell')).toBe('/seller/sell')
})

// Three entries admit INSPECTOR; `gate` comes first in the registry. VISITOR has no label, so the
// code itself appears.
it.each([
  ['INSPECTOR', '当前账号角色为「检票员」，请改用「手持机 / 闸机核销端」入口。'],
  ['VISITOR', '当前账号角色为「VISITOR」。'],
  ['', '当前账号角色为「」。'],
])('the refusal for the role %s names the right login page, if there is one', (role, sentence) => {
  expect(refusalMessage(consoleRegistry.cockpit, role)).toBe(`「领导驾驶舱」仅限 班长 登录；${sentence}`)
})
