/*
 * Checks how a path leads to a console and from there to a login page, and which redirect targets
 * count as paths of this client. The functions get plain values and share no state, so the order
 * of the cases doesn't matter.
 */
import { expect, it } from 'vitest'
import { consoleOfRoute, isOwnPath, loginPathOf, loginRedirect, type RouteLike } from './consoles'

// `meta.console` wins over the path. "/ec/h5x" matches because "/ec/h5" is tested as a plain
// prefix, and "/constructor" must not find the member that objects inherit.
it.each<[RouteLike | undefined, string]>([
  [undefined, 'unified'],
  [{ path: '/' }, 'unified'],
  [{ path: '/admin/ticket/type' }, 'unified'],
  [{ path: '/seller/sell' }, 'seller'],
  [{ path: '/gate?x=1' }, 'gate'],
  [{ path: '/kiosk' }, 'kiosk'],
  [{ path: '/ec/h5x' }, 'h5'],
  [{ path: '/h5/cart' }, 'h5'],
  [{ path: '/ec/merchant/order' }, 'ec-admin'],
  [{ path: '/ec/merchant/order', meta: { console: 'ec-merchant' } }, 'ec-merchant'],
  [{ path: '/constructor' }, 'unified'],
])('%o belongs to the console %s', (route, console) => {
  expect(consoleOfRoute(route)).toBe(console)
})

it('loginRedirect gives the login page of a path, with the path as redirect', () => {
  expect(loginRedirect(' /ec/h5/cart?x=1 ')).toEqual({
    path: '/login/h5',
    query: { redirect: '/ec/h5/cart?x=1' },
  })
  expect(loginRedirect('')).toEqual({ path: '/login' })
  expect([loginPathOf(''), loginPathOf('unified'), loginPathOf('kiosk')]).toEqual([
    '/login',
    '/login',
    '/login/kiosk',
  ])
})

// Browsers read a backslash as a slash and drop tabs from addresses, so both variants would open
// another site, just like "//other.host".
it.each([
  ['/seller/orders', true],
  ['//other.host', false],
  ['/\\other.host', false],
  ['/\t/other.host', false],
  ['https://other.host', false],
  [['/a'], false],
  [undefined, false],
])('isOwnPath(%o) is %s', (target, expected) => {
  expect(isOwnPath(target)).toBe(expected)
})
