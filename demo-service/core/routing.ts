/*
 * Turns the areas' handlers, keyed by method and path pattern, into a lookup for requests.
 * Building it groups routes by method and number of segments, so a request is compared only with
 * patterns of its own length. Each group is sorted once by `rank`, which lets the lookup take the
 * first fit.
 */
import type { GuardedHandler, Area } from './access'

interface Route extends GuardedHandler {
  name: string
  segments: string[]
}

export interface Match extends GuardedHandler {
  name: string
  params: Record<string, string>
}

const isParameter = (segment: string) => segment.startsWith('{')

/** Finds the handler of a request. Fixed segments win over parameters: `/page` before `/{id}`. */
export function createRouting(areas: Area[]): (method: string, path: string) => Match | undefined {
  const groups = new Map<string, Route[]>()
  const shapes = new Set<string>()
  for (const [name, guarded] of areas.flatMap((area) => Object.entries(area))) {
    // `/{id}` and `/{name}` would answer the same requests, so parameter names are dropped before
    // the comparison and a clash stops the start.
    const shape = name.replace(/\{\w+\}/g, '{}')
    if (shapes.has(shape)) throw new Error(`Two areas answer ${name}`)
    shapes.add(shape)
    const [method, path] = name.split(' ') as [string, string]
    const segments = path.split('/')
    const group = `${method} ${segments.length}`
    groups.set(group, [...(groups.get(group) ?? []), { ...guarded, name, segments }])
  }
  for (const group of groups.values()) group.sort((a, b) => rank(a) - rank(b))

  // An empty segment never fills a parameter: `/x/` doesn't match `/x/{id}`.
  return (method, path) => {
    const requested = path.split('/')
    const route = groups
      .get(`${method} ${requested.length}`)
      ?.find(({ segments }) =>
        segments.every(
          (segment, index) => segment === requested[index] || (isParameter(segment) && requested[index]),
        ),
      )
    if (!route) return undefined
    const { segments, ...match } = route
    // Decoded only after the split, so an encoded slash stays inside its parameter.
    const params = segments.flatMap((segment, index) =>
      isParameter(segment) ? [[segment.slice(1, -1), decodeURIComponent(requested[index]!)]] : [],
    )
    return { ...match, params: Object.fromEntries(params) }
  }
}

/** Low ranks match first. A parameter weighs more the further left it stands. */
const rank = ({ segments }: Route) =>
  segments.reduce((sum, segment, i) => sum + (isParameter(segment) ? 2 ** (segments.length - i) : 0), 0)
