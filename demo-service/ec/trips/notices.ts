/*
 * Turns a finished plan into a numbered list of advice for the visitor. The outlooks tell which
 * days are wet, windy or at the weekend, the itinerary tells whether exposed places were planned,
 * and the request and the park's stops explain which wishes were not met. A table of candidate
 * texts keeps those whose condition holds, and the last step adds numbers and level texts. The
 * arguments are only read.
 */
import {
  MUST_VISIT_DEFAULTS,
  NOTICE_LEVELS,
  type NoticeLevel,
  type TripDay,
  type TripNotice,
  type TripRequest,
} from '../../../src/core/records/ec/trips'
import { isClosedOn, wordsFor, type Park } from './park'
import type { Outlook } from './planner'

type NoticeText = [level: NoticeLevel, typeText: string, title: string, content: string, basis: string]

/**
 * Shows days without their year: 2027-03-08 and 2027-03-09 become 03/08、03/09.
 */
const daysText = (outlooks: Outlook[]) => outlooks.map(({ day }) => day.slice(5).replace('-', '/')).join('、')

/** Advice for the visitor, derived from the plan and its weather. */
export function noticesFor(
  { transport, preference, mustVisit }: TripRequest,
  outlooks: Outlook[],
  itinerary: TripDay[],
  { stops, ticketCent }: Park,
): TripNotice[] {
  const wet = outlooks.filter((outlook) => outlook.wet)
  const windy = outlooks.filter((outlook) => outlook.windy)
  const weekend = outlooks.filter((outlook) => outlook.weekend)
  // Judged by the titles that were really planned, so a windy day brings no warning if the
  // itinerary has no such place.
  const onCliff = itinerary.some(({ nodes }) => nodes.some(({ title }) => /崖|栈道|灯塔/.test(title)))
  // Only wishes from the default list are reported. Other texts that match no words are passed
  // over silently.
  const missing = mustVisit.filter((kind) => MUST_VISIT_DEFAULTS.includes(kind) && !wordsFor(kind).length)
  // A stop counts only if it is closed on each day of the trip and its text meets a must-visit
  // wish. A place closed on Mondays is reported for a trip on Monday alone, but not for Monday and
  // Tuesday.
  const closed = stops.filter(
    (stop) =>
      outlooks.every(({ day }) => isClosedOn(stop, day)) &&
      mustVisit.flatMap(wordsFor).some((word) => stop.about.includes(word)),
  )

  // The order of the entries is the order in which the visitor sees them.
  const notices: Array<NoticeText | false> = [
    wet.length > 0 && [
      'HIGH',
      '天气提醒',
      '雨天带好雨具，崖边路滑',
      `${daysText(wet)} 有雨，悬崖平台可能临时关闭。当天可以先去室内的展馆，雨停后再走栈道。`,
      '逐日天气预报',
    ],
    windy.length > 0 &&
      onCliff && [
        'MID',
        '天气提醒',
        '风大时栈道会关闭',
        `${daysText(windy)} 海边风大，出发前请看景区公告，儿童和老人不要靠近护栏。`,
        '逐日天气预报',
      ],
    weekend.length > 0 && [
      'MID',
      '客流提醒',
      '周末请在 9 点前入园',
      `${daysText(weekend)} 是周末，10 点以后入口和停车场要排队。`,
      '往年周末客流',
    ],
    ticketCent > 0 && [
      'MID',
      '预约提醒',
      '提前买好实名门票',
      '门票按日期和时段放票，请带好身份证。',
      '票务规则',
    ],
    missing.length > 0 && [
      'LOW',
      '景点提醒',
      `景区内没有「${missing.join('、')}」`,
      '这几类景点不在本景区导览范围内，行程按其余选择安排。',
      '景区导览',
    ],
    closed.length > 0 && [
      'MID',
      '景点提醒',
      `「${closed.map(({ name }) => name).join('、')}」当天闭馆`,
      '所以没有排进行程。想去的话，请换一天出发。',
      '景区导览',
    ],
    transport === 'SELF_DRIVE' && [
      'LOW',
      '停车提醒',
      '大门外就有停车场',
      '车位紧张时请听从现场引导，充电桩先到先用。',
      '景区导览',
    ],
    preference.likeTags.includes('遛娃') && [
      'LOW',
      '亲子提醒',
      '游客中心可以借童车',
      '凭身份证免费借用，闭园前归还。',
      '景区导览',
    ],
  ]
  // Entries that don't apply are dropped before numbering, so the numbers run from 1 without gaps.
  return notices
    .filter((notice) => !!notice)
    .map(([level, typeText, title, content, basis], index) => ({
      no: index + 1,
      level,
      levelText: NOTICE_LEVELS[level],
      typeText,
      title,
      content,
      basis,
    }))
}
