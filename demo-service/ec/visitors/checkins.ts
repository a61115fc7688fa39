/*
 * Works out a member's check-ins, streak, total and level from the points ledger, with no table of
 * its own. A check-in is a ledger entry whose business number contains the day, so checking in
 * writes one entry and all the views read it back from there.
 */
import {
  CHECKIN_LEVELS,
  type CheckinDay,
  type CheckinLevel,
  type CheckinMember,
  type CheckinReply,
} from '../../../src/core/records/ec/visitors'
import { signedIn, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { accountOf, earnPoints, memberLedger, openAccount } from '../../memberAccounts/memberBook'
import { CHECKIN_POINTS, checkinDay, checkinNo } from './checkinBook'

const POINTS_A_LEVEL = 1000
/**
 * The key order of CHECKIN_LEVELS is the order of the levels, lowest first.
 */
const levels = Object.keys(CHECKIN_LEVELS) as CheckinLevel[]

/** Ledger entries of points that the visitor has earned, newest first. */
function earningsOf({ scope, user }: Call) {
  const account = accountOf(scope, user.userId)
  return memberLedger(scope)
    .where(({ accountId, bizType }) => accountId === account?.accountId && bizType === 'POINTS_EARN')
    .reverse()
}

/**
 * Points earned in other ways have no check-in day; the empty array makes flatMap drop them.
 */
const checkinsOf = (call: Call): string[] => earningsOf(call).flatMap(({ bizNo }) => checkinDay(bizNo) ?? [])

function memberView(call: Call): CheckinMember {
  const { scope, user } = call
  const days = checkinsOf(call)
  const todayChecked = days.includes(scope.day())
  // A streak that lasted until yesterday still counts while today's check-in is open.
  const last = todayChecked ? 0 : 1
  let checkinStreak = 0
  // Counts back until the first gap. With check-ins yesterday and the day before but none today,
  // last is 1: day(-1) and day(-2) match, day(-3) doesn't, and the streak is 2.
  while (days.includes(scope.day(-last - checkinStreak))) checkinStreak++
  // Adds up earnings, not the balance, so spent points still count towards the level. A total of
  // 2350 gives index 2; beyond the last level, the last one stays.
  const totalPoints = earningsOf(call).reduce((sum, { amountCent }) => sum + amountCent, 0)
  return {
    points: accountOf(scope, user.userId)?.points ?? 0,
    totalPoints,
    checkinStreak,
    todayChecked,
    levelCode: levels[Math.floor(totalPoints / POINTS_A_LEVEL)] ?? levels.at(-1)!,
  }
}

/** A second check-in on the same day returns the same reply, but gives no more points. */
function checkIn(call: Call): CheckinReply {
  const { scope, user } = call
  earnPoints(scope, openAccount(scope, user), { points: CHECKIN_POINTS, bizNo: checkinNo(scope.day()) })
  return { account: memberView(call), pointsAwarded: CHECKIN_POINTS }
}

export const checkinArea: Area = signedIn({
  'GET /api/v1/ec/member/account': memberView,
  'GET /api/v1/ec/member/checkin/recent': (call): CheckinDay[] =>
    checkinsOf(call)
      .slice(0, 7)
      .map((checkinDate) => ({ checkinDate })),
  'POST /api/v1/ec/member/checkin': checkIn,
})
