import { weekdayText } from '../../../src/core/lib/calendar'
import { POI_TYPES, type PoiType } from '../../../src/core/records/ec/guide'
import type { Coordinates } from '../../core/distance'
import type { Scope } from '../../core/world'
import { commentsOf } from '../../sentiment/comments'
import { negativeShare } from '../../sentiment/sentimentSums'
import { ticketTypes } from '../../tickets/ticketTypes'
import { guidePoints } from '../guide/pointBook'
import { guideRoutes } from '../guide/routeBook'

/** A place that a plan can include. */
export interface Stop extends Coordinates {
  name: string
  category: string
  minutes: number
  /** Name of the recommended route that passes it. */
  way: string
  tips?: string
  /** Its name and introduction, in which the visitor's wishes are searched. */
  about: string
}

/** The park's data for planning, read once for several plans. */
export interface Park {
  place: Coordinates
  stops: Stop[]
  /** Share of the visitors' comments that are not complaints, from 0 to 1. */
  praise: number
  /** Price of an adult ticket. */
  ticketCent: number
}

const WORTH_A_STOP: PoiType[] = ['SCENIC', 'REST']
const USUAL_MINUTES = 40

/** Words that show in the guide's texts that a place meets a wish. Wishes without words can't be met here. */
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

/** The guide's text names the weekday on which a place is closed. */
export const isClosedOn = ({ about }: Stop, day: string): boolean => about.includes(`${weekdayText(day)}闭馆`)

/** The guide's text also says which places close in the rain. */
export const closesInRain = ({ about }: Stop): boolean => /雨天[^。]*关闭/.test(about)

/** The stops of the recommended routes in their order, then the other sights. Closed ones are left out. */
function stopsOf(scope: Scope): Stop[] {
  const open = guidePoints(scope).where(
    ({ status, poiType }) => status === 1 && WORTH_A_STOP.includes(poiType),
  )
  const onWays = guideRoutes(scope)
    .all()
    .flatMap(({ name, stops }) => stops.map((stop) => ({ ...stop, way: name })))
  const sortableStops = open.map((point) => {
    const at = onWays.findIndex(({ poiId }) => poiId === point.id)
    const { way = '自在漫游', durationMin } = onWays[at] ?? {}
    const { name, poiType, longitude, latitude, intro } = point
    const stop: Stop = {
      name,
      longitude,
      latitude,
      way,
      category: POI_TYPES[poiType],
      minutes: durationMin || USUAL_MINUTES,
      tips: intro || undefined,
      about: name + intro,
    }
    return { stop, at: at < 0 ? onWays.length : at }
  })
  return sortableStops.sort((a, b) => a.at - b.at).map(({ stop }) => stop)
}

export function parkOf(scope: Scope): Park {
  const stops = stopsOf(scope)
  return {
    place: stops[0] ?? { latitude: 0, longitude: 0 },
    stops,
    praise: 1 - negativeShare(commentsOf(scope, 30).comments) / 100,
    ticketCent:
      ticketTypes(scope).where(({ category, status }) => category === 'adult' && status === 1)[0]
        ?.priceCent ?? 0,
  }
}
