import type { Area, Handler } from './call'

interface Route {
  name: string
  handler: Handler
  segments: string[]
}

export interface Match {
  name: string
  handler: Handler
  params: Record<string, string>
}

const isParameter = (segment: string) => segment.startsWith('{')

/** Finds the handler of a request. A fixed segment wins over a parameter: /page before /{id}. */
export function createRouting(areas: Area[]): (method: string, path: string) => Match | undefined {
  const routes = new Map<string, Route[]>()
  for (const [name, handler] of areas.flatMap((area) => Object.entries(area))) {
    const [method, path] = name.split(' ') as [string, string]
    const segments = path.split('/')
    const group = `${method} ${segments.length}`
    routes.set(group, [...(routes.get(group) ?? []), { name, handler, segments }])
  }
  for (const group of routes.values()) group.sort((a, b) => rank(a) - rank(b))

  return (method, path) => {
    const given = path.split('/')
    const found = routes
      .get(`${method} ${given.length}`)
      ?.find(({ segments }) => segments.every((own, i) => own === given[i] || (isParameter(own) && given[i])))
    if (!found) return undefined
    const params = found.segments.flatMap((own, i) =>
      isParameter(own) ? [[own.slice(1, -1), decodeURIComponent(given[i]!)]] : [],
    )
    return { name: found.name, handler: found.handler, params: Object.fromEntries(params) }
  }
}

/** Parameters count more the further left they stand. */
const rank = ({ segments }: Route) =>
  segments.reduce((sum, segment, i) => sum + (isParameter(segment) ? 2 ** (segments.length - i) : 0), 0)
