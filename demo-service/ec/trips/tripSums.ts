/*
 * Computes statistics from lists of stored plans that the caller has already chosen, be it one
 * park's or all tenants'. `figuresOf` combines the smaller counts and means with a daily trend,
 * and the scope serves only to tell the days. Days and times are compared as strings, which relies
 * on `createTime` beginning with the date. Nothing is stored or changed here.
 */
import {
  NOTICE_LEVELS,
  type NoticeLevel,
  type TripFigures,
  type TripTrendDay,
} from '../../../src/core/records/ec/trips'
import { groupBy } from '../../core/groups'
import type { Scope } from '../../core/world'
import type { StoredPlan } from './planBook'

const TOP = 8

/** How often each name occurs, the most frequent first. */
export const countNames = (names: string[]): Array<{ name: string; cnt: number }> =>
  [...groupBy(names, (name) => name)]
    .map(([name, { length: cnt }]) => ({ name, cnt }))
    .sort((a, b) => b.cnt - a.cnt)

/**
 * A visitor with several plans counts once, even if the plans belong to different tenants.
 */
export const usersOf = (plans: StoredPlan[]): number =>
  new Set(plans.map(({ visitorKey }) => visitorKey)).size

/**
 * No figures give null rather than 0, so that a day without plans doesn't look like one with bad
 * scores.
 */
const mean = (figures: number[]): number | null =>
  figures.length
    ? Number((figures.reduce((sum, figure) => sum + figure, 0) / figures.length).toFixed(1))
    : null

export const meanScore = (plans: StoredPlan[]) => mean(plans.map(({ score }) => Number(score)))
export const savesOf = (plans: StoredPlan[]): number =>
  plans.reduce((sum, { saveCount = 0 }) => sum + saveCount, 0)

export function trendOf(plans: StoredPlan[], scope: Scope, days: number): TripTrendDay[] {
  // Runs from the oldest day to today: for 3 days the offsets are -2, -1 and 0. Days without plans
  // stay in the list with counts of 0.
  return Array.from({ length: days }, (_, index) => scope.day(index + 1 - days)).map((date) => {
    const dayPlans = plans.filter(({ createTime }) => createTime.startsWith(date))
    return {
      date,
      label: date.slice(5),
      userCount: usersOf(dayPlans),
      planCount: dayPlans.length,
      tenantCount: new Set(dayPlans.map(({ tenantId }) => tenantId)).size,
      avgScore: meanScore(dayPlans),
      avgDays: mean(dayPlans.map(({ dayCount }) => dayCount)),
    }
  })
}

/** Figures that both the park's office and the platform's operator see. */
export function figuresOf(plans: StoredPlan[], scope: Scope): TripFigures {
  // Today and the 14 days before it make 15, the same span as the trend below. A time on the first
  // day is included, since a string that continues after the date sorts behind the date alone.
  const first = scope.day(-14)
  const notices = plans.flatMap((plan) => plan.notices)
  // Taken from the table rather than from the notices, so a level that doesn't occur is still
  // listed with 0.
  const levels = Object.keys(NOTICE_LEVELS) as NoticeLevel[]
  return {
    totalPlans: plans.length,
    totalUsers: usersOf(plans),
    last15Users: usersOf(plans.filter(({ createTime }) => createTime >= first)),
    todayPlans: plans.filter(({ createTime }) => createTime.startsWith(scope.day())).length,
    avgScore: meanScore(plans),
    totalSaves: savesOf(plans),
    trend: trendOf(plans, scope, 15),
    transportDist: countNames(plans.map(({ transport }) => transport)).map(({ name, cnt }) => ({
      code: name,
      cnt,
    })),
    likeTagDist: countNames(plans.flatMap(({ likeTags }) => likeTags ?? [])),
    noticeTotal: notices.length,
    noticePlanCount: plans.filter((plan) => plan.notices.length).length,
    noticeLevelDist: levels.map((code) => ({
      code,
      name: NOTICE_LEVELS[code],
      cnt: notices.filter(({ level }) => level === code).length,
    })),
    noticeDist: countNames(notices.map(({ typeText }) => typeText)),
    topNotices: countNames(notices.map(({ title }) => title))
      .slice(0, TOP)
      .map(({ name: title, cnt }) => {
        // The title was counted from these same notices, so one is always found. The first one
        // with that title supplies the level for the whole group.
        const { level, levelText } = notices.find((notice) => notice.title === title)!
        return { title, level, levelText, cnt }
      }),
  }
}
