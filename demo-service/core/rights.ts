/*
 * Which role or permission code a call needs. The client's routes open for any signed-in user in
 * several consoles, so the service has to look itself. The most exact line decides: a whole call,
 * then a whole path, then the longest beginning; "/x/*" stands for /x and all below it. A call
 * without a line is the administrators', so a forgotten one gives nothing away.
 */
type Right = 'anyone' | 'signed-in' | readonly string[]

/**
 * COUNTER spreads this list, so a role added here gains the counter's calls too, besides creating
 * and paying for orders and reading ID cards at a device.
 */
const SELLING = ['SELLER', 'INSPECTOR', 'SCENIC_ADMIN']
const COUNTER = [...SELLING, 'LEADER', 'FINANCE']
/**
 * Used for reading roles and also as the fallback of `rightOf`. A role added here would therefore
 * open all calls that no line covers, not just the one line that names this list.
 */
const ADMINISTRATORS = ['SCENIC_ADMIN']

const rights: Record<string, Right> = {
  '/api/v1/health': 'anyone',
  '/api/v1/files/{id}': 'anyone',
  '/api/v1/auth/*': 'anyone',
  '/api/v1/user/*': 'signed-in',
  '/api/v1/user/manage/*': ['menu:system:user'],
  '/api/v1/weather/current': 'anyone',

  '/api/v1/cloud/*': ['PLATFORM_ADMIN'],
  '/api/v1/tenant/*': ['PLATFORM_ADMIN'],
  'GET /api/v1/role/*': ADMINISTRATORS,
  '/api/v1/role/*': ['PLATFORM_ADMIN'],
  '/api/v1/module/subscribe': ['PLATFORM_ADMIN'],
  '/api/v1/billing/*': ['PLATFORM_ADMIN'],
  '/api/v1/ec/tenant/*': ['PLATFORM_ADMIN'],
  '/api/v1/ec/package/*': ['PLATFORM_ADMIN'],

  '/api/v1/scenic/list': 'anyone',
  'GET /api/v1/scenic/info': 'signed-in',
  'PUT /api/v1/scenic/info': ['scenic:info:edit'],
  'GET /api/v1/scenic/profile/gates': 'signed-in',
  '/api/v1/scenic/profile/*': ['menu:scenic'],
  '/api/v1/ticket-type/list': 'anyone',
  'GET /api/v1/ticket-type/*': COUNTER,
  '/api/v1/ticket-type/*': ['ticket:type:edit'],
  '/api/v1/channel/auth/*': ['ticket:channel:auth'],
  '/api/v1/channel/select-options': ['menu:ticket:type', 'menu:ticket'],
  '/api/v1/spot/list': 'signed-in',
  '/api/v1/reserve/calendar': COUNTER,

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
  '/api/v1/device/idcard/read': SELLING,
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
  '/api/v1/realname/touch': 'signed-in',
  '/api/v1/realname/visitor/*': 'signed-in',
  '/api/v1/realname/visitor/page': ['realname:book:manage'],
  '/api/v1/schedule/my-today': 'signed-in',
  '/api/v1/schedule/*': ['menu:ticket:schedule', 'menu:ticket'],

  // Read by the frames of several consoles; the tenant's notices are its own staff's.
  '/api/v1/platform/brand': 'anyone',
  '/api/v1/platform/logo/*': ['PLATFORM_ADMIN'],
  '/api/v1/tenant/notice/*': ['SCENIC_ADMIN', 'FINANCE', 'LEADER', 'AGENCY'],
  '/api/v1/ui/bg/get': 'anyone',
  '/api/v1/ui/bg/list': ['menu:system:ui'],
  '/api/v1/ui/bg/*': ['ui:bg:manage'],

  '/api/v1/files/scenery/{name}': 'anyone',

  // What visitors look at before they sign in.
  'GET /api/v1/ec/product/*': 'anyone',
  '/api/v1/ec/product/search': 'anyone',
  '/api/v1/ec/product/manage/page': ['ec:product:manage', 'MERCHANT'],
  '/api/v1/ec/comment/list': 'anyone',
  '/api/v1/ec/coupon/popup': 'anyone',
  '/api/v1/ec/coupon/receivable': 'anyone',
  '/api/v1/ec/ticket/sale-list': 'anyone',
  '/api/v1/ec/ticket/book-context': 'anyone',
  '/api/v1/ec/ticket/type-calendar': 'anyone',
  '/api/v1/ec/show/list': 'anyone',
  '/api/v1/ec/transit/list': 'anyone',
  '/api/v1/ec/hanfu/list': 'anyone',
  '/api/v1/ec/hanfu/categories': 'anyone',
  'GET /api/v1/ec/hanfu/{id}': 'anyone',
  '/api/v1/ec/guide/list': 'anyone',
  '/api/v1/ec/guide/audio/support': 'anyone',
  'GET /api/v1/ec/guide/{id}': 'anyone',
  'GET /api/v1/ec/guide/poi/*': 'anyone',
  '/api/v1/ec/guide/poi/admin/list': ['ec:guide:manage'],
  'GET /api/v1/ec/guide/route/*': 'anyone',
  '/api/v1/ec/facility/list': 'anyone',
  'GET /api/v1/ec/facility/{id}': 'anyone',
  '/api/v1/ec/appointment/project/list': 'anyone',
  '/api/v1/ec/appointment/timeslot/list': 'anyone',
  '/api/v1/ec/buddy/list': 'anyone',
  'GET /api/v1/ec/buddy/{id}': 'anyone',
  'GET /api/v1/ec/drive/*': 'anyone',
  '/api/v1/ec/drive/activity/mine': 'signed-in',
  '/api/v1/ec/drive/admin/*': ['ec:drive:manage'],
  '/api/v1/ec/merchant/nearby': 'anyone',
  '/api/v1/ec/merchant/nearby/{id}': 'anyone',
  '/api/v1/ec/merchant/category/list': 'anyone',
  '/api/v1/ec/merchant/apply': 'anyone',
  '/api/v1/ec/merchant/apply/upload': 'anyone',
  '/api/v1/ec/merchant/application': 'anyone',
  '/api/v1/ec/platform/company': 'anyone',
  '/api/v1/ec/platform/rule/*': 'anyone',
  '/api/v1/ec/platform/admin/*': ['ec:platform:info:manage'],
  '/api/v1/ec/platform/*': ['PLATFORM_ADMIN'],
  '/api/v1/ec/ai/chat': 'anyone',
  '/api/v1/ec/ai/persona/current': 'anyone',
  '/api/v1/ec/comfort/current': 'anyone',
  '/api/v1/ec/trip/*': 'anyone',
  '/api/v1/ec/trip/admin/*': ['ec:trip:manage'],
  '/api/v1/ec/profile/password/reset': 'anyone',

  // What belongs to the caller alone; each handler looks whose it is.
  '/api/v1/ec/address/*': 'signed-in',
  '/api/v1/ec/comment/add': 'signed-in',
  '/api/v1/ec/coupon/mine/*': 'signed-in',
  '/api/v1/ec/coupon/receive': 'signed-in',
  '/api/v1/ec/coupon/receive-all': 'signed-in',
  '/api/v1/ec/coupon/usable': 'signed-in',
  '/api/v1/ec/coupon/{couponId}/preview': 'signed-in',
  '/api/v1/ec/favorite/*': 'signed-in',
  '/api/v1/ec/footprint/*': 'signed-in',
  '/api/v1/ec/logistics/track/{orderNo}': 'signed-in',
  '/api/v1/ec/merchant/me': 'signed-in',
  '/api/v1/ec/my/*': 'signed-in',
  '/api/v1/ec/order/*': 'signed-in',
  '/api/v1/ec/order/list': ['ec:order:verify', 'MERCHANT'],
  '/api/v1/ec/order/admin/list': ['ec:order:verify'],
  '/api/v1/ec/order/{id}/verify': ['ec:order:verify', 'MERCHANT'],
  '/api/v1/ec/pay/*': 'signed-in',
  '/api/v1/ec/member/*': 'signed-in',
  '/api/v1/ec/member/suggestion/page': ['ec:suggestion:manage'],
  '/api/v1/ec/member/suggestion/{id}/reply': ['ec:suggestion:manage'],
  '/api/v1/ec/profile/*': 'signed-in',
  '/api/v1/ec/visitor/*': 'signed-in',
  '/api/v1/ec/booking/*': 'signed-in',
  '/api/v1/ec/buddy/*': 'signed-in',
  '/api/v1/ec/buddy/admin/*': ['ec:buddy:manage'],
  '/api/v1/ec/drive/*': 'signed-in',
  '/api/v1/ec/guide/order/*': 'signed-in',
  '/api/v1/ec/hanfu/order/*': 'signed-in',
  '/api/v1/ec/appointment/record/*': 'signed-in',
  '/api/v1/ec/appointment/record/admin/*': ['ec:appointment:manage'],
  '/api/v1/ec/appointment/record/{id}/verify': ['ec:appointment:manage'],
  '/api/v1/ec/pay/side/{payNo}': 'anyone',

  '/api/v1/ec/skin/*': 'anyone',
  '/api/v1/ec/skin/admin/*': ['ec:skin:manage'],
  '/api/v1/ec/theme/list': 'anyone',
  '/api/v1/ec/theme/*': ['ec:theme:manage'],
  '/api/v1/ec/welcome/marquee': 'anyone',
  '/api/v1/ec/welcome/*': ['ec:welcome:manage'],
  '/api/v1/ec/module/list': 'anyone',
  '/api/v1/ec/module/grid-size': 'anyone',
  '/api/v1/ec/module/*': ['ec:module:manage'],
}

export function rightOf(call: string): Right {
  // Expects the method in capitals, one space and the path, as in the keys above. The cast only
  // satisfies the compiler; nothing checks the form here.
  const [method, path] = call.split(' ') as [string, string]
  const exact = rights[call] ?? rights[path]
  if (exact) return exact
  for (let end = path.length; end > 0; end = path.lastIndexOf('/', end - 1)) {
    const beginning = `${path.slice(0, end)}/*`
    const right = rights[`${method} ${beginning}`] ?? rights[beginning]
    if (right) return right
  }
  return ADMINISTRATORS
}
