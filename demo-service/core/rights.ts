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
