/*
 * Which role or permission code a call needs. The client's routes open for any signed-in user in
 * several consoles, so the service has to look itself. The most exact line decides: a whole call,
 * then a whole path, then the longest beginning. A call without a line needs a signed-in user.
 */
type Right = 'anyone' | 'signed-in' | readonly string[]

const SELLING = ['SELLER', 'INSPECTOR', 'SCENIC_ADMIN']
const COUNTER = [...SELLING, 'LEADER', 'FINANCE']

const rights: Record<string, Right> = {
  '/api/v1/health': 'anyone',
  '/api/v1/files/{id}': 'anyone',
  '/api/v1/auth/*': 'anyone',

  '/api/v1/scenic/list': 'anyone',
  'GET /api/v1/scenic/info': 'signed-in',
  'PUT /api/v1/scenic/info': ['scenic:info:edit'],
  'GET /api/v1/scenic/profile/gates': 'signed-in',
  '/api/v1/scenic/profile/*': ['menu:scenic'],
  '/api/v1/ticket-type/list': 'anyone',
  'GET /api/v1/ticket-type/*': 'signed-in',
  '/api/v1/ticket-type': ['ticket:type:edit'],
  '/api/v1/ticket-type/*': ['ticket:type:edit'],
  '/api/v1/channel/auth/*': ['ticket:channel:auth'],

  '/api/v1/stock/quota': COUNTER,
  '/api/v1/stock/config': ['stock:quota:edit', 'ticket:type:edit'],
  '/api/v1/stock/alert/pending': COUNTER,
  'GET /api/v1/stock/*': ['menu:ticket:stock', 'menu:ticket'],
  '/api/v1/stock/*': ['stock:quota:edit', 'ticket:type:edit'],
  '/api/v1/order/*': COUNTER,
  '/api/v1/order/create': SELLING,
  '/api/v1/order/pay': SELLING,
  '/api/v1/order/page': ['menu:order:list', 'menu:order'],
  '/api/v1/refund/*': COUNTER,
  '/api/v1/check/*': COUNTER,
  '/api/v1/shift/*': COUNTER,
  '/api/v1/device/list': [...COUNTER, 'MAINTAINER'],
  '/api/v1/device/onlineStat': ['menu:dashboard', 'menu:device', 'menu:device:monitor'],
  'GET /api/v1/sale-mode/*': 'signed-in',
  '/api/v1/sale-mode/*': ['ticket:mode:edit'],

  '/api/v1/report/*': ['menu:report'],
  '/api/v1/report/dashboard': ['menu:dashboard'],
  '/api/v1/report/hour': ['menu:dashboard'],
  // The home board offers the day's mix and its file to everybody who may open it.
  '/api/v1/report/{kind}': ['menu:dashboard', 'menu:report'],
  '/api/v1/report/export': ['menu:dashboard', 'report:export'],

  'GET /api/v1/card/*': ['menu:card:list', 'menu:card'],
  '/api/v1/card/my': 'signed-in',
  '/api/v1/card/issue': ['card:issue'],
  '/api/v1/card/member/*': ['card:issue'],
  '/api/v1/card/activate': ['card:activate'],
  '/api/v1/card/refund': ['card:refund'],
  '/api/v1/card/freeze': ['card:freeze'],
  '/api/v1/schedule/my-today': 'signed-in',
  '/api/v1/schedule': ['menu:ticket:schedule', 'menu:ticket'],
  '/api/v1/schedule/*': ['menu:ticket:schedule', 'menu:ticket'],

  // Read by the frames of several consoles; the tenant's notices are its own staff's.
  '/api/v1/platform/brand': 'anyone',
  '/api/v1/platform/logo': ['PLATFORM_ADMIN'],
  '/api/v1/platform/logo/*': ['PLATFORM_ADMIN'],
  '/api/v1/tenant/notice/*': ['SCENIC_ADMIN', 'FINANCE', 'LEADER', 'AGENCY'],
  '/api/v1/ui/bg/get': 'anyone',
  '/api/v1/ui/bg/list': ['menu:system:ui'],
  '/api/v1/ui/bg/*': ['ui:bg:manage'],

  '/api/v1/files/scenery/{name}': 'anyone',
  'GET /api/v1/ec/product/*': 'anyone',
  '/api/v1/ec/comment/list': 'anyone',
  '/api/v1/ec/coupon/popup': 'anyone',
  '/api/v1/ec/coupon/receivable': 'anyone',
  '/api/v1/ec/ticket/sale-list': 'anyone',
  '/api/v1/ec/ticket/book-context': 'anyone',
  '/api/v1/ec/ticket/type-calendar': 'anyone',
  '/api/v1/ec/pay/side/{payNo}': 'anyone',

  '/api/v1/ec/skin/*': 'anyone',
  '/api/v1/ec/skin/admin/*': ['ec:skin:manage'],
  '/api/v1/ec/theme/list': 'anyone',
  '/api/v1/ec/theme': ['ec:theme:manage'],
  '/api/v1/ec/theme/*': ['ec:theme:manage'],
  '/api/v1/ec/welcome/marquee': 'anyone',
  '/api/v1/ec/welcome/*': ['ec:welcome:manage'],
  '/api/v1/ec/module/list': 'anyone',
  '/api/v1/ec/module/grid-size': 'anyone',
  '/api/v1/ec/module/*': ['ec:module:manage'],
}

export function rightOf(call: string): Right {
  const [method, path] = call.split(' ') as [string, string]
  const exact = rights[call] ?? rights[path]
  if (exact) return exact
  for (let end = path.lastIndexOf('/'); end > 0; end = path.lastIndexOf('/', end - 1)) {
    const beginning = `${path.slice(0, end)}/*`
    const right = rights[`${method} ${beginning}`] ?? rights[beginning]
    if (right) return right
  }
  return 'signed-in'
}
