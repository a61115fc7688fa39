/*
 * Holds three transport lines and turns one into an Offer for today. The departures are
 * information for the visitor: capacity belongs to the whole day of a line, not to a departure. As
 * takenPlaces counts by date, the next day starts with all places free and nothing has to be
 * reset.
 */
import type { TransitLine } from '../../../src/core/records/ec/bookings'
import { sceneryOf } from '../../core/scenery'
import { records, type Scope } from '../../core/world'
import type { Offer } from './bookingBook'

export interface Line extends TransitLine {
  lineId: number
  priceYuan: number
  /** Places that can be booked for one day. */
  placesADay: number
}

/**
 * Numbers the stops from 1 in the order given, so the first of five has `seq` 1 and the last 5.
 */
const stops = (...names: string[]) => names.map((name, index) => ({ seq: index + 1, name }))
const departures = (...times: string[]) => times.map((time) => ({ time }))

const SEEDS: Line[] = [
  {
    lineId: 1,
    lineName: '岩汐索道',
    lineTypeDesc: '索道',
    durationText: '约 8 分钟',
    coverImage: sceneryOf('索道'),
    boardStation: '东门下站',
    endStation: '灯塔上站',
    intro: '贴着海崖上行，晴天能望见外海的渔船。',
    stopsJson: stops('东门下站', '灯塔上站'),
    schedulesJson: [
      { time: '08:30' },
      { time: '循环发车', note: '每 5 分钟一班' },
      { time: '17:30', note: '末班' },
    ],
    priceYuan: 45,
    placesADay: 900,
    longitude: 121.9433,
    latitude: 30.1301,
  },
  {
    lineId: 2,
    lineName: '环湾观光车',
    lineTypeDesc: '观光车',
    durationText: '全程约 35 分钟',
    coverImage: sceneryOf('环湾'),
    boardStation: '游客中心',
    endStation: '老码头',
    intro: '沿海湾停靠五站，随上随下，适合带老人和孩子的家庭。',
    // As JSON text: older records have these lists so, and the client must read both.
    stopsJson: JSON.stringify(stops('游客中心', '地质博物馆', '千层岩崖', '海豹湾', '老码头')),
    schedulesJson: JSON.stringify(
      departures('08:00', '09:00', '10:00', '11:00', '13:30', '14:30', '15:30', '16:30'),
    ),
    priceYuan: 30,
    placesADay: 400,
    longitude: 121.9391,
    latitude: 30.1278,
  },
  {
    lineId: 3,
    lineName: '离岛摆渡船',
    lineTypeDesc: '小交通',
    coverImage: sceneryOf('摆渡'),
    boardStation: '老码头',
    endStation: '礁石岛',
    intro: '往返老码头与礁石岛，风浪大时停航。',
    stopsJson: stops('老码头', '礁石岛'),
    schedulesJson: [
      { time: '09:30' },
      { time: '13:00', note: '涨潮时改靠北岸' },
      { time: '16:00', note: '返程末班 17:00' },
    ],
    priceYuan: 60,
    placesADay: 24,
  },
]

/**
 * Copies the lines, so that setting a field of a copy leaves SEEDS as it is. The copies are
 * shallow: lists of stops and departures are still shared.
 */
export const lines = records<Line>('lineId', () => SEEDS.map((line) => ({ ...line })), '该线路不存在或已停运')

/** A line is booked for today, and for any departure. */
export function lineOffer(scope: Scope, lineId: string): Offer {
  // bookingBook relies on the empty time: such a booking never begins and expires at midnight, so
  // until then it can be cancelled if it is unused.
  const { lineName, coverImage, boardStation, priceYuan, placesADay } = lines(scope).get(lineId)
  return {
    bizName: lineName,
    coverImage,
    venue: boardStation,
    priceYuan,
    places: placesADay,
    sessionDate: scope.day(),
    sessionTime: '',
  }
}
