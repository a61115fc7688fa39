import { weekdayText } from '../../../src/core/lib/calendar'
import { POI_TYPES, type PoiType } from '../../../src/core/records/ec/guide'
import type { Spot } from '../../core/distance'
import type { Scope } from '../../core/world'
import { commentsOf } from '../../sentiment/comments'
import { negativeShare } from '../../sentiment/sentimentSums'
import { ticketTypes } from '../../tickets/ticketTypes'
import { points } from '../guide/pointBook'
import { routes } from '../guide/routeBook'

/** A place that a plan can lead to. */
export interface Stop extends Spot {
  name: string
  category: string
  minutes: number
  /** The recommended way that leads along it. */
  way: string
  tips?: string
  /** The words in which wishes are looked for. */
  about: string
}

/** What plans are made of, read once for many of them. */
export interface Park {
  place: Spot
  stops: Stop[]
  /** How much of what visitors write isn't a complaint. */
  praise: number
  /** For one grown-up. */
  ticketCent: number
}

const WORTH_A_STOP: PoiType[] = ['SCENIC', 'REST']
const USUAL_MINUTES = 40

/** What the guide's texts say of a place that meets a wish. A wish without words is met nowhere in this park. */
const WORDS: ReadonlyMap<string, string[]> = new Map(
  Object.entries({
    自然风光: ['崖', '潮', '鸟'],
    博物馆: ['博物馆', '展厅'],
    夜游: ['灯塔'],
    徒步: ['栈道', '崖下'],
    小众线路: ['鸟', '亭'],
    拍照打卡: ['平台', '灯塔', '崖'],
    遛娃: ['草坪', '鸟', '展厅'],
    咖啡: ['茶座'],
    爬山: ['栈道', '悬'],
    露营: ['野餐'],
    休闲: ['长椅', '茶座', '草坪'],
    看海: ['海', '浪'],
  }),
)
export const wordsFor = (wish: string): string[] => WORDS.get(wish) ?? []

/** The guide's text says on which day of the week a place rests. */
export const restsOn = ({ about }: Stop, day: string): boolean => about.includes(`${weekdayText(day)}闭馆`)

/** It says as well which ones close in the rain. */
export const closesInRain = ({ about }: Stop): boolean => /雨天[^。]*关闭/.test(about)

/** First the stops of the recommended ways, in their order, then the other sights; closed ones are left out. */
function stopsOf(scope: Scope): Stop[] {
  const open = points(scope).where(({ status, poiType }) => status === 1 && WORTH_A_STOP.includes(poiType))
  const onWays = routes(scope)
    .all()
    .flatMap(({ name, stops }) => stops.map((stop) => ({ ...stop, way: name })))
  const found = open.map((point) => {
    const at = onWays.findIndex(({ poiId }) => poiId === point.id)
    const { way = '自在漫游', durationMin } = onWays[at] ?? {}
    const { name, poiType, longitude, latitude, intro } = point
    const stop: Stop = {
      ...{ name, longitude, latitude, way },
      category: POI_TYPES[poiType],
      minutes: durationMin || USUAL_MINUTES,
      tips: intro || undefined,
      about: name + intro,
    }
    return { stop, at: at < 0 ? onWays.length : at }
  })
  return found.sort((a, b) => a.at - b.at).map(({ stop }) => stop)
}

export function parkOf(scope: Scope): Park {
  const stops = stopsOf(scope)
  return {
    place: stops[0] ?? { latitude: 0, longitude: 0 },
    stops,
    praise: 1 - negativeShare(commentsOf(scope, 30).found) / 100,
    ticketCent:
      ticketTypes(scope).where(({ category, status }) => category === 'adult' && status === 1)[0]
        ?.priceCent ?? 0,
  }
}
