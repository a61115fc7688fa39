import type { Answer, Area } from './access'

interface Route extends Answer {
  name: string
  segments: string[]
}

export interface Match extends Answer {
  name: string
  params: Record<string, string>
}

const isParameter = (segment: string) => segment.startsWith('{')

/** Finds the answer to a request. A fixed segment wins over a parameter: /page before /{id}. */
export function createRouting(areas: Area[]): (method: string, path: string) => Match | undefined {
  const groups = new Map<string, Route[]>()
  const shapes = new Set<string>()
  for (const [name, answer] of areas.flatMap((area) => Object.entries(area))) {
    const shape = name.replace(/\{\w+\}/g, '{}')
    if (shapes.has(shape)) throw new Error(`Two areas answer ${name}`)
    shapes.add(shape)
    const [method, path] = name.split(' ') as [string, string]
    const segments = path.split('/')
    const group = `${method} ${segments.length}`
    groups.set(group, [...(groups.get(group) ?? []), { ...answer, name, segments }])
  }
  for (const group of groups.values()) group.sort((a, b) => rank(a) - rank(b))

  return (method, path) => {
    const given = path.split('/')
    const found = groups
      .get(`${method} ${given.length}`)
      ?.find(({ segments }) => segments.every((own, i) => own === given[i] || (isParameter(own) && given[i])))
    if (!found) return undefined
    const { segments, ...answer } = found
    const params = segments.flatMap((own, i) =>
      isParameter(own) ? [[own.slice(1, -1), decodeURIComponent(given[i]!)]] : [],
    )
    return { ...answer, params: Object.fromEntries(params) }
  }
}

/** Parameters count more the further left they stand. */
const rank = ({ segments }: Route) =>
  segments.reduce((sum, segment, i) => sum + (isParameter(segment) ? 2 ** (segments.length - i) : 0), 0)
