/*
 * Builds a trip plan from a park's open stops and a visitor's request. The stops are put in order
 * by the visitor's wishes, each day gets an outlook, and the days are then filled one after
 * another from a shared count of visits, so that places repeat as late as possible. Factor values,
 * weighted into a score, and notices are derived from the same outlooks. The days must be planned
 * in order, because each one changes the counts that the next one reads.
 */
import { weekdayText, moveDay } from '../../../src/core/lib/calendar'
import {
  LIKE_TAG_DEFAULTS,
  TRIP_TRANSPORTS,
  type BudgetLevel,
  type TripDay,
  type TripFactor,
  type TripNotice,
  type TripPace,
  type TripPlanRecord,
  type TripRequest,
} from '../../../src/core/records/ec/trips'
import { metresBetween } from '../../core/distance'
import { createDice } from '../../core/dice'
import { refuse } from '../../core/refusal'
import { SKIES } from '../../scenic/weather'
import { weatherOn } from '../../weather/climate'
import { noticesFor } from './notices'
import { closesInRain, isClosedOn, wordsFor, type Park, type Stop } from './park'

/** The factors of a plan's score, with the source of each figure. */
export const TRIP_FACTORS = [
  { key: 'weather', name: '天气适宜度', source: '逐日天气预报', weight: 0.26 },
  { key: 'traffic', name: '交通顺畅度', source: '平日与周末的车流', weight: 0.16 },
  { key: 'heat', name: '互联网热度', source: '公网热度（演示模拟）', weight: 0.08 },
  { key: 'sentiment', name: '舆情正向度', source: '近 30 天游客评论', weight: 0.14 },
  { key: 'preference', name: '喜好匹配度', source: '所选喜好与景点介绍', weight: 0.24 },
  { key: 'spend', name: '消费习惯匹配度', source: '消费档位与门票价格', weight: 0.12 },
]

/** Used before the first training. */
const UNTRAINED = { version: 0, mae: 0.1 }

/** Start times of the visits. Every place is open between 9:00 and 17:00. */
const PERIODS: Record<TripPace, string[]> = {
  RELAX: ['10:00', '14:00'],
  NORMAL: ['09:30', '13:30', '15:30'],
  TIGHT: ['09:00', '11:00', '14:00', '16:00'],
}

/** Food and lodging per day, and how well the park's prices suit this budget (`fit`, from 0 to 1). */
const BUDGETS: Record<BudgetLevel, { cent: number; fit: number; stay: string; meal: string }> = {
  ECONOMY: { cent: 18_000, fit: 0.66, stay: '镇上青年旅舍或家庭客房', meal: '码头小吃街' },
  COMFORT: { cent: 42_000, fit: 0.88, stay: '海边民宿，步行可到景区入口', meal: '望海路上的海鲜餐馆' },
  LUXURY: { cent: 96_000, fit: 0.74, stay: '带海景露台的度假酒店', meal: '提前一天订好的渔家宴' },
}

/**
 * What is known about one day before stops are chosen. It is worked out once per day and then
 * shared by the choice of stops, the factors and the notices, so that these agree about the
 * weather.
 */
export interface Outlook {
  day: string
  /** How good the weather is for travelling, from 0 to 1. */
  skyFit: number
  wet: boolean
  windy: boolean
  weekend: boolean
  text: string
}

function outlookFor(day: string, park: Park): Outlook {
  const { code, high, low, wind } = weatherOn(day, park.place)
  // Rain is recognised by the sky's text, so new texts for rainy weather must contain 雨 to count
  // as wet.
  const sky = SKIES[code]![1]
  const wet = sky.includes('雨')
  // Falls slowly with the code up to 3, then stays flat: code 0 gives 1, code 3 gives 0.8, and
  // higher codes give 0.6. A wet day gets 0.35 whatever its code.
  const dryFit = code > 3 ? 0.6 : 1 - code / 15
  return {
    day,
    skyFit: wet ? 0.35 : dryFit,
    wet,
    windy: wind > 20,
    weekend: ['周六', '周日'].includes(weekdayText(day)),
    text: `${sky} ${Math.round(low)}~${Math.round(high)}℃`,
  }
}

/**
 * Needs at least one figure, because an empty list would give NaN. `planTrip` passes one figure
 * per day.
 */
const mean = (figures: number[]) => figures.reduce((sum, figure) => sum + figure, 0) / figures.length
const rounded = (figure: number, decimals = 0) => Number(figure.toFixed(decimals))

/** The routes that meet most wishes come first. Within a route, the stops keep their order. */
function sortByWishes(wishes: string[], stops: Stop[]): Stop[] {
  const words = wishes.flatMap(wordsFor)
  // Counts stops, not matching words: a stop that meets three wishes still adds 1 to its route.
  const fit = (way: string) =>
    stops.filter((stop) => stop.way === way && words.some((word) => stop.about.includes(word))).length
  // The sort is stable, so routes with equal counts stay in the order in which the park lists
  // them.
  const ways = [...new Set(stops.map(({ way }) => way))].sort((a, b) => fit(b) - fit(a))
  return ways.flatMap((way) => stops.filter((stop) => stop.way === way))
}

/** The open stops with the fewest visits so far. On a dry day, stops that close in the rain come first. */
function stopsFor({ day, wet }: Outlook, visits: Map<Stop, number>, count: number) {
  // Half a visit is enough to win a tie but not to outrank a less visited stop. With one visit
  // each, a stop that closes in the rain gets 0.5 and goes before the others at 1, yet after a
  // stop at 0.
  const priority = (stop: Stop) => visits.get(stop)! - Number(closesInRain(stop)) / 2
  // Stops with equal priority keep the order of the map, which is that of the visitor's wishes.
  // Fewer than `count` remain if many places are closed.
  const chosen = [...visits.keys()]
    .filter((stop) => !isClosedOn(stop, day) && !(wet && closesInRain(stop)))
    .sort((a, b) => priority(a) - priority(b))
    .slice(0, count)
  // The preference for dry days only decides which stops are chosen. Their order in the day comes
  // from the map again, with the less visited ones first, so neighbours on a route stay together.
  // The pairs hold the counts from before this day.
  return [...visits].filter(([stop]) => chosen.includes(stop)).sort(([, a], [, b]) => a - b)
}

function dayOf(
  outlook: Outlook,
  number: number,
  visits: Map<Stop, number>,
  request: TripRequest,
  park: Park,
): TripDay {
  const { budgetLevel, pace } = request.preference
  const periods = PERIODS[pace]
  const chosen = stopsFor(outlook, visits, periods.length)
  // The next day's choice reads these counts. Setting an existing key doesn't move it in the map,
  // so the order by wishes survives.
  for (const [stop, times] of chosen) visits.set(stop, times + 1)
  // The first visit carries the ticket price and the transport to the park, later ones cost 0 and
  // are reached on foot. If no stop is open, the day has no nodes and its theme is 自由活动. The last
  // day suggests going home instead of a place to stay.
  return {
    day: number,
    date: outlook.day,
    weekday: weekdayText(outlook.day),
    theme: chosen[0]?.[0].way ?? '自由活动',
    weather: { text: outlook.text },
    traffic: { text: outlook.weekend ? '周末车多，宜早出发' : '平日通畅' },
    sentiment: { text: `好评 ${Math.round(park.praise * 100)}%` },
    nodes: chosen.map(([stop], index) => ({
      period: periods[index]!,
      title: stop.name,
      priceCent: index ? 0 : park.ticketCent,
      category: stop.category,
      durationMin: stop.minutes,
      transport: index ? '步行' : TRIP_TRANSPORTS[request.transport],
      tips: (!index && park.ticketCent ? '票价是当天的景区门票。' : '') + (stop.tips ?? ''),
    })),
    staySuggest: number < request.days ? BUDGETS[budgetLevel].stay : '当天返程',
    mealSuggest: BUDGETS[budgetLevel].meal,
  }
}

/** Walking distance between the stops, in kilometres. */
const walkingKm = (days: TripDay[], stops: Stop[]) => {
  // The nodes hold only titles, so places are found again by name. Each node after the first is
  // paired with the one before it: stops A, B and C give A to B and B to C. Ways between days are
  // not counted, and a day with one stop adds 0.
  const placeOf = new Map(stops.map((stop) => [stop.name, stop]))
  return days
    .flatMap(({ nodes }) =>
      nodes
        .slice(1)
        .map(({ title }, index) => [placeOf.get(nodes[index]!.title)!, placeOf.get(title)!] as const),
    )
    .reduce((sum, [from, to]) => sum + metresBetween(from, to) / 1000, 0)
}

/** How good the plan is in each factor, from 0 to 1, in the order of `TRIP_FACTORS`. */
function factorValues(request: TripRequest, outlooks: Outlook[], stops: Stop[], park: Park): number[] {
  const { likeTags, budgetLevel } = request.preference
  const wishes = [...likeTags, ...request.mustVisit]
  // Checked against all open stops, whether or not they were planned. A wish without words in the
  // park's list can't be met and lowers the share.
  const met = wishes.filter((wish) =>
    wordsFor(wish).some((word) => stops.some(({ about }) => about.includes(word))),
  )
  // The order must match `TRIP_FACTORS`, since values and factors are joined by index. One weekend
  // day in three gives (0.55 + 0.92 + 0.92) / 3, rounded to 0.8. The third figure is drawn with
  // the start date as seed, so equal dates give equal figures. Two wishes met out of four give 0.3
  // + 0.7 × 0.5 = 0.65, and a request without wishes gets 0.7.
  return [
    mean(outlooks.map(({ skyFit }) => skyFit)),
    mean(outlooks.map(({ weekend }) => (weekend ? 0.55 : 0.92))),
    0.55 + createDice(Date.parse(request.startDate) / 86_400_000).below(40) / 100,
    park.praise,
    wishes.length ? 0.3 + 0.7 * (met.length / wishes.length) : 0.7,
    BUDGETS[budgetLevel].fit,
  ].map((value) => rounded(value, 2))
}

export interface Plan extends Omit<TripPlanRecord, 'planId' | 'planNo'> {
  factors: TripFactor[]
  notices: TripNotice[]
}

/** Plans days in the park, with the places and routes of its guide. */
export function planTrip(park: Park, request: TripRequest, model = UNTRAINED): Plan {
  // Checked first, because without stops the plan would consist of empty days.
  if (!park.stops.length) refuse('景区目前没有开放的景点，暂时排不出行程，请过几天再试')
  const { destination, startDate, days, transport, preference } = request
  // Unknown tags are taken out before planning, so they don't lower the preference value. The
  // result lists them as `droppedTags`.
  const likeTags = preference.likeTags.filter((tag) => LIKE_TAG_DEFAULTS.includes(tag))
  const supportedRequest = { ...request, preference: { ...preference, likeTags } }
  const stops = sortByWishes([...request.mustVisit, ...likeTags], park.stops)
  const outlooks = Array.from({ length: days }, (_, index) => outlookFor(moveDay(startDate, index), park))
  // Each stop needs its entry at 0, as `stopsFor` reads the counts without a fallback. The map is
  // new for each plan, so plans for the same park don't influence each other.
  const visits = new Map(stops.map((stop) => [stop, 0]))
  const itinerary = outlooks.map((outlook, index) =>
    dayOf(outlook, index + 1, visits, supportedRequest, park),
  )
  const factors = factorValues(supportedRequest, outlooks, stops, park).map((value, index) => {
    const factor = TRIP_FACTORS[index]!
    // A preference value of 0.65 with weight 0.24 contributes 15.6 points.
    return { ...factor, value, contribution: rounded(value * factor.weight * 100, 1) }
  })
  // Adds the rounded contributions, so the score agrees with the figures shown beside it. The
  // weights add up to 1, which limits the score to 100.
  const sum = factors.reduce((points, { contribution }) => points + contribution, 0)
  const notices = noticesFor(supportedRequest, outlooks, itinerary, park)
  // The cost counts ticket and budget for each day: two COMFORT days with a ticket of 8,000 cents
  // give 2 × (8,000 + 42,000) = 100,000. An error of 0.1 gives a confidence of 0.8.
  return {
    planTitle: `${destination} ${days} 日${TRIP_TRANSPORTS[transport]}行程`,
    destination,
    startDate,
    dayCount: days,
    transport,
    transportText: TRIP_TRANSPORTS[transport],
    score: rounded(sum, 1),
    spotCount: itinerary.flatMap(({ nodes }) => nodes).length,
    totalKm: rounded(walkingKm(itinerary, stops), 1),
    estCostCent: days * (park.ticketCent + BUDGETS[preference.budgetLevel].cent),
    confidence: rounded(1 - 2 * model.mae, 2),
    modelVersion: model.version,
    factors,
    itinerary,
    notices,
    noticeCount: notices.length,
    likeTags,
    droppedTags: preference.likeTags.filter((tag) => !likeTags.includes(tag)),
    saveCount: 0,
  }
}
