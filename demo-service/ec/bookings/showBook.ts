/*
 * Sets up fifteen show sessions, three a day from today to four days ahead, and turns a session
 * into the Offer that `book` needs. A Show holds what is the same on all days, SEEDS adds day,
 * times and seats, and performances numbers the result in that order. bookingBook calls
 * sessionOffer, but only a type is imported from there, so there is no import cycle at run time.
 */
import type { ShowSession } from '../../../src/core/records/ec/bookings'
import { sceneryOf } from '../../core/scenery'
import { refuse } from '../../core/refusal'
import { records, type Scope } from '../../core/world'
import type { Offer } from './bookingBook'

/** A session with the seats on sale. How many are taken follows from the bookings. */
export interface Session extends Omit<ShowSession, 'leftSeat'> {
  sessionId: number
  sessionDate: string
  priceYuan: number
  seats: number
}

type Show = Omit<Session, 'sessionId' | 'sessionDate' | 'startTime' | 'endTime' | 'seats'>

const TIDE: Show = {
  showName: '潮音 · 海上实景演出',
  intro: '以千层岩崖为幕，涨潮时分开演，讲述渔家儿女赶海归航的一夜。',
  coverImage: sceneryOf('潮音'),
  venue: '岩汐海滨剧场',
  address: '澄湾镇望海路 18 号',
  longitude: 121.9448,
  latitude: 30.1327,
  priceYuan: 128,
  needRealname: true,
}
const DRUMS: Show = {
  showName: '渔鼓非遗小剧场',
  intro: '渔鼓、船工号子与贝壳风铃，演后可以上台学敲一段。',
  coverImage: sceneryOf('渔鼓'),
  venue: '老码头戏台',
  address: '澄湾镇码头街 3 号',
  longitude: 121.9405,
  latitude: 30.1289,
  priceYuan: 38,
}
const SEALS: Show = {
  showName: '海豹湾科普互动',
  intro: '跟饲养员认识湾里的斑海豹，看一次真实的喂食。',
  coverImage: sceneryOf('海豹湾'),
  venue: '海豹湾观景台',
  priceYuan: 0,
}

type Seed = [show: Show, daysAhead: number, startTime: string, endTime: string | undefined, seats: number]

/**
 * Tomorrow has the scarce cases: session 5 has 16 seats, and session 6 has none, so it is full
 * from the start.
 */
const SEEDS: Seed[] = [0, 1, 2, 3, 4].flatMap((ahead): Seed[] => [
  [SEALS, ahead, '10:30', undefined, 60],
  [DRUMS, ahead, '15:00', '15:50', ahead === 1 ? 16 : 80],
  [TIDE, ahead, '19:30', '20:40', ahead === 1 ? 0 : 320],
])

export const performances = records<Session>(
  'sessionId',
  (scope) =>
    SEEDS.map(([show, daysAhead, startTime, endTime, seats], index) => ({
      ...show,
      sessionId: index + 1,
      sessionDate: scope.day(daysAhead),
      startTime,
      endTime,
      seats,
    })),
  '该场次不存在或已取消',
)

/**
 * Text order equals time order here, as date and time have fixed widths. False from the exact
 * start on.
 */
export const isComing = ({ sessionDate, startTime }: Session, scope: Scope): boolean =>
  `${sessionDate} ${startTime}` > scope.time()

export function sessionOffer(scope: Scope, sessionId: string): Offer {
  const session = performances(scope).get(sessionId)
  // The list hides sessions that have begun, but a client can still send an id it loaded earlier.
  if (!isComing(session, scope)) refuse('该场次已开演，请选择其他场次')
  const { showName, coverImage, sessionDate, startTime, endTime, venue, priceYuan, seats } = session
  // Gives "15:00-15:50", or "10:30" without an end. bookingBook splits at the hyphen to find the
  // end.
  const sessionTime = [startTime, endTime].filter(Boolean).join('-')
  return { bizName: showName, coverImage, sessionDate, sessionTime, venue, priceYuan, places: seats }
}
