/*
 * Which role or permission code a call needs. The client's routes open for any signed-in user in
 * several consoles, so the service has to look itself. The most exact line decides: a whole call,
 * then a whole path, then the longest beginning. A call without a line needs a signed-in user.
 */
type Right = 'anyone' | 'signed-in' | readonly string[]

const rights: Record<string, Right> = {
  '/api/v1/health': 'anyone',
  '/api/v1/files/{id}': 'anyone',
  '/api/v1/auth/*': 'anyone',

  '/api/v1/scenic/list': 'anyone',
  '/api/v1/ticket-type/list': 'anyone',
  'GET /api/v1/ticket-type/*': 'signed-in',
  '/api/v1/ticket-type': ['ticket:type:edit'],
  '/api/v1/ticket-type/*': ['ticket:type:edit'],
  '/api/v1/channel/auth/*': ['ticket:channel:auth'],
  'GET /api/v1/sale-mode/*': 'signed-in',
  '/api/v1/sale-mode/*': ['ticket:mode:edit'],

  // Read by the frames of several consoles; the tenant's notices are its own staff's.
  '/api/v1/platform/brand': 'anyone',
  '/api/v1/platform/logo': ['PLATFORM_ADMIN'],
  '/api/v1/platform/logo/*': ['PLATFORM_ADMIN'],
  '/api/v1/tenant/notice/*': ['SCENIC_ADMIN', 'FINANCE', 'LEADER', 'AGENCY'],
  '/api/v1/ui/bg/get': 'anyone',
  '/api/v1/ui/bg/list': ['menu:system:ui'],
  '/api/v1/ui/bg/*': ['ui:bg:manage'],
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
