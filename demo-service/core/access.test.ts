/*
 * Checks who may make which call, by sending real requests to a demo service and comparing the
 * `code` in the JSON reply. The tables go from calls open to guests, through calls that need a
 * sign-in, to calls refused to particular roles. Two further tests look at the declared access of
 * all areas and at what different users see of the same order and review.
 */
import { expect, it } from 'vitest'
import { passwordOf, signInTo } from '#testing'
import { createDemoService } from '../index'
import { areas } from '../areas'
import { FORBIDDEN, NOT_OFFERED, RELOGIN } from './refusal'

/**
 * Shared by all tests here, so an order or review created in one test is still there for later
 * ones.
 */
const service = createDemoService({ password: passwordOf })

/**
 * Sends the call as a guest unless a user name is given, in which case it signs in first. No body
 * is sent, not even with POST, so the tables test access and not a successful write.
 */
async function codeOf(call: string, as?: string): Promise<number> {
  const [method, path] = call.split(' ') as [string, string]
  const token = as && (await signInTo(service, as)).token
  const headers = token ? { Authorization: `Bearer ${token}` } : undefined
  const reply = await service.fetch(new Request(`http://localhost${path}`, { method, headers }))
  return (await reply.json()).code
}

it.each([
  'GET /api/v1/health',
  'GET /api/v1/ticket-type/list',
  'GET /api/v1/weather/current',
  'GET /api/v1/ec/skin/list',
  'GET /api/v1/ec/theme/list',
  'GET /api/v1/ec/welcome/marquee',
  'GET /api/v1/ec/module/list',
  'GET /api/v1/ec/product/list',
  'GET /api/v1/ec/product/1/sku',
  'GET /api/v1/ec/product/category/list',
  'GET /api/v1/ec/comment/list',
  'GET /api/v1/ec/coupon/popup',
  'GET /api/v1/ec/ticket/sale-list',
  'GET /api/v1/ec/ticket/type-calendar?ticketTypeId=1',
  'GET /api/v1/ec/show/list',
  'GET /api/v1/ec/transit/list',
  'GET /api/v1/ec/hanfu/list',
  'GET /api/v1/ec/guide/list',
  'GET /api/v1/ec/guide/poi/list',
  'GET /api/v1/ec/facility/list',
  'GET /api/v1/ec/appointment/project/list',
  'GET /api/v1/ec/buddy/list',
  'GET /api/v1/ec/drive/route/list',
  'GET /api/v1/ec/merchant/nearby',
  'POST /api/v1/ec/merchant/apply',
  'GET /api/v1/ec/platform/company',
  'POST /api/v1/ec/ai/chat',
  'POST /api/v1/ec/trip/plan',
  'POST /api/v1/ec/profile/password/reset',
])('does not ask a guest to sign in for %s', async (call) => {
  // Any other code passes, including a refusal for missing input, because only being turned away
  // for lack of rights counts here.
  expect([RELOGIN, FORBIDDEN, NOT_OFFERED]).not.toContain(await codeOf(call))
})

it('asks for a new sign-in when a token has expired, also on calls that are open to guests', async () => {
  // The same path answers a guest without a token in the table above, so the token alone causes
  // the refusal. A client with an ended session thus learns of it instead of silently becoming a
  // guest.
  const headers = { Authorization: 'Bearer lapsed' }
  const reply = await service.fetch(new Request('http://localhost/api/v1/ec/skin/list', { headers }))
  expect((await reply.json()).code).toBe(RELOGIN)
})

it.each([
  'GET /api/v1/user/me',
  'GET /api/v1/realname/visitor/my',
  'GET /api/v1/ec/my/orders',
  'GET /api/v1/ec/address',
  'GET /api/v1/ec/coupon/mine',
  'GET /api/v1/ec/drive/activity/mine',
  'GET /api/v1/order/page',
])('asks a guest to sign in for %s', async (call) => {
  // The code matters: it makes the client show the login page, which `FORBIDDEN` would not tell it
  // to do.
  expect(await codeOf(call)).toBe(RELOGIN)
})

it.each([
  ['tourist01', 'GET /api/v1/order/query?phone=13900010009'],
  ['tourist01', 'POST /api/v1/device/idcard/read'],
  ['tourist01', 'GET /api/v1/ticket-type/page'],
  ['tourist01', 'GET /api/v1/realname/visitor/page'],
  ['tourist01', 'GET /api/v1/ec/order/admin/list'],
  ['merchant01', 'POST /api/v1/check/verify'],
  ['merchant01', 'GET /api/v1/ec/order/admin/list'],
  ['merchant01', 'PUT /api/v1/ec/theme/1'],
  ['seller01', 'POST /api/v1/ticket-type'],
  ['seller01', 'GET /api/v1/report/sale-detail'],
  ['seller01', 'GET /api/v1/user/manage/list'],
  ['kiosk01', 'POST /api/v1/check/verify'],
  ['kiosk01', 'POST /api/v1/refund/apply'],
  ['kiosk01', 'POST /api/v1/shift/open'],
  ['agency01', 'GET /api/v1/agency/list'],
  ['agency01', 'POST /api/v1/team/booking/1/confirm'],
  ['finance01', 'POST /api/v1/agency'],
  ['seller01', 'POST /api/v1/ota'],
  ['manager', 'POST /api/v1/tenant/1/unlock'],
  ['manager', 'GET /api/v1/cloud/contract/list'],
])('refuses %s the call %s', async (as, call) => {
  // These users are signed in, so the answer must be `FORBIDDEN`; a new sign-in would not give
  // them the right.
  expect(await codeOf(call, as)).toBe(FORBIDDEN)
})

it('opens no administration call to guests or to all signed-in users', () => {
  // `guests` and `signedIn` store their access as a string, `allow` stores a list of rights.
  // Keeping the names with a string therefore gives the calls that need no particular right.
  const open = areas.flatMap((area) =>
    Object.entries(area).flatMap(([name, { access }]) => (typeof access === 'string' ? name : [])),
  )
  // The words must fill a whole path segment: `/order/admin/list` matches, `/administer` would
  // not. The comparison is exact, so a new open call with such a segment fails the test until it
  // is listed here with its reason.
  expect(open.filter((call) => /\/(admin|manage|audit|verify|template|ops)(\/|$)/.test(call))).toEqual([
    // Visitors verify the travellers of their own bookings.
    'POST /api/v1/realname/verify',
  ])
})

it('shows parcel tracking only to the buyer and the commerce console, and masks names in reviews', async () => {
  const headersOf = async (name: string) => ({
    Authorization: `Bearer ${(await signInTo(service, name)).token}`,
  })
  // A body makes the call a POST; without one it is a GET.
  const call = async (name: string, path: string, body?: object) => {
    const init = {
      method: body ? 'POST' : 'GET',
      headers: await headersOf(name),
      body: body && JSON.stringify(body),
    }
    return (await service.fetch(new Request(`http://localhost/api/v1/ec/${path}`, init))).json()
  }
  const { data: order } = await call('tourist01', 'order/create', {
    cartItems: [{ productId: 1, quantity: 1 }],
  })
  const track = `logistics/track/${order.orderNo}`
  // The merchant is told that the order doesn't exist, which doesn't confirm the order number. The
  // buyer and the manager get past that check and learn only that there is no parcel yet.
  expect((await call('merchant01', track)).message).toBe('订单不存在')
  expect((await call('tourist01', track)).message).toBe('暂无物流信息')
  expect((await call('manager', track)).message).toBe('暂无物流信息')

  await call('tourist01', 'comment/add', { bizType: 'PRODUCT', bizId: '1', content: '好', score: 5 })
  const { data: reviews } = await call('seller01', 'comment/list?bizType=PRODUCT&bizId=1')
  // Expects the review just added to come first in the list. Another user sees only the first
  // character of the writer's name, and the next check makes sure that the user id is not sent
  // along.
  expect(reviews[0]).toMatchObject({ content: '好', userName: '叶**' })
  expect(reviews[0]).not.toHaveProperty('userId')
})
