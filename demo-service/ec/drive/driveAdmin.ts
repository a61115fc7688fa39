/*
 * Gives the office its endpoints for routes, activities, signups and shares, all behind one
 * permission. Most are assembled from the generic list, save and change helpers plus the field
 * rules below. Saving an activity and deciding on a share need more steps, so they have their own
 * functions, and decisions on signups go to driveBook, which guards the number of places. Lists
 * reuse the views of driveBook and driveShareBook, so derived values match what visitors get.
 */
import { isDay } from '../../../src/core/lib/calendar'
import {
  DRIVE_ACTIVITY_STATUS,
  DRIVE_DIFFICULTY,
  DRIVE_SIGNUP_STATUS,
  type DriveActivityWrite,
  type DriveRouteWrite,
} from '../../../src/core/records/ec/drive'
import { allow, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { moveFile } from '../../core/files'
import {
  flag,
  idIn,
  matching,
  oneOf,
  optional,
  withMessage,
  text,
  integer,
  yuan,
  type Fields,
  type Reader,
} from '../../core/input'
import { by, changeIn, listOf, pageOf, saveIn } from '../../core/lists'
import { refuse } from '../../core/refusal'
import {
  ACTIVITY,
  activityView,
  decideSignup,
  driveActivities,
  driveRoutes,
  driveSignups,
  placesTaken,
  routeView,
  signupView,
  statusNow,
  type Activity,
  type Signup,
} from './driveBook'
import { driveShares, isPublic, newest, shareView, type Share } from './driveShareBook'

/** Kilometres and hours have at most two decimals, like yuan. */
const twoDecimals = yuan

const route: Fields<DriveRouteWrite> = {
  routeName: withMessage('请填写线路名称，最多 60 字', text(60)),
  routeCode: optional(text(40)),
  startCity: optional(text(40)),
  endCity: optional(text(40)),
  totalKm: withMessage('总里程最多两位小数', twoDecimals),
  driveHours: withMessage('驾驶小时最多两位小数', twoDecimals),
  bestSeason: optional(text(40)),
  difficulty: oneOf(DRIVE_DIFFICULTY) as Reader<DriveRouteWrite['difficulty']>,
  coverImage: optional(text(500)),
  summary: optional(text(200)),
  content: optional(text(5000)),
  merchantName: optional(text(60)),
  contactPhone: optional(text(30)),
  address: optional(text(200)),
  sortOrder: integer(),
  status: flag,
}

/** "2027-01-31 08:30:00" */
const dateTime: Reader<string> = (value, name, call) => {
  // The pattern checks the layout and the clock time, but accepts any ten characters as the day.
  // "2027-02-30 08:30:00" passes it and is stopped by isDay.
  const written = matching(/^\S{10} ([01]\d|2[0-3]):[0-5]\d:[0-5]\d$/)(value, name, call)
  return isDay(written.slice(0, 10)) ? written : refuse('日期不存在')
}

const activityStatus = oneOf(DRIVE_ACTIVITY_STATUS) as Reader<DriveActivityWrite['status']>

/**
 * These rules look at one field at a time; saveActivity compares the fields with each other and
 * with the signups. An activity needs no route.
 */
const activity: Fields<DriveActivityWrite> = {
  activityTitle: withMessage('请填写活动标题，最多 60 字', text(60)),
  routeId: optional(idIn(driveRoutes)),
  quota: withMessage('名额为 1 到 500 的整数', integer(1, 500)),
  startTime: withMessage('请填写开始时间', dateTime),
  endTime: withMessage('请填写结束时间', dateTime),
  signupDeadline: withMessage('报名截止时间不正确', optional(dateTime)),
  feeYuan: withMessage('费用最多两位小数', yuan),
  gatherPoint: optional(text(100)),
  contactName: optional(text(40)),
  contactPhone: optional(text(30)),
  content: optional(text(5000)),
  status: activityStatus,
}

/**
 * The form has no view count, so it is supplied here.
 */
const saveRecord = saveIn(driveActivities, activity, { viewCount: 0 })

/**
 * All checks come before saveRecord, so a refused request leaves the stored activity as it was.
 */
function saveActivity(call: Call) {
  const { startTime, endTime, signupDeadline = '', quota, status } = call.read(activity)
  // Date-times have a fixed width with the largest unit first, so comparing them as text gives
  // their order in time.
  if (endTime < startTime) refuse('结束时间不能早于开始时间')
  if (signupDeadline > startTime) refuse('报名截止不能晚于开始时间')
  const existing = driveActivities(call).find(call.input.id)
  // For a new activity there is no existing record, no signup matches and the result is 0.
  const taken = placesTaken(call.scope, existing?.id)
  // With signups for 15 and 8 people, 23 places are taken: a quota of 20 is refused and 23 is
  // accepted.
  if (quota < taken) refuse(`已有 ${taken} 人报名，名额不能少于 ${taken}`)
  // An activity past its end time is shown as ended, and the form sends that status back. The stored one is kept,
  // so that the activity is open again if it was postponed.
  const isShownAsEnded = existing && statusNow(call.scope, existing) === ACTIVITY.ended
  // Must be read before saving, which overwrites the status. If the office picks another status,
  // such as cancelled, this is false and the choice stands.
  const storedStatus = isShownAsEnded && status === ACTIVITY.ended && existing.status
  const saved = saveRecord(call)
  // Example: the stored status is open (1), the end has passed and the form sends 3. The save
  // writes 3 and this puts 1 back; statusNow still shows the activity as ended until its end time
  // lies ahead.
  if (storedStatus) driveActivities(call).change(existing.id, { status: storedStatus })
  return saved
}

const latestFirst = (a: Activity, b: Activity) => b.startTime.localeCompare(a.startTime)

/** Records that wait for approval come first. */
const waitingFirst = (a: { status: number }, b: { status: number }) =>
  Number(b.status === 0) - Number(a.status === 0)

/**
 * If a waits (0) and b is confirmed (1), waitingFirst gives 0 - 1 = -1 and a comes first. If both
 * wait or neither does, it gives 0 and the later signup leads.
 */
const signupOrder = (a: Signup, b: Signup) => waitingFirst(a, b) || b.signupTime.localeCompare(a.signupTime)

/** Moves the pictures of a rejected share: visitors who saw it know their addresses. */
function decideShare(call: Call): void {
  // A decision is final in one respect: a share can't be set back to waiting (0).
  const { status } = call.read({ status: oneOf<Share['status']>([1, 2]) })
  const share = driveShares(call).change(call.input.id, { status })
  // An approved share keeps its addresses, and a share without pictures has nothing to move.
  if (isPublic(share) || !share.imagesJson) return
  const pictures: string[] = JSON.parse(share.imagesJson)
  // The new addresses must be written back, or the office would be left with links to the old
  // places.
  share.imagesJson = JSON.stringify(pictures.map((url) => moveFile(call, url)))
}

export const driveAdminArea: Area = allow('ec:drive:manage', {
  'GET /api/v1/ec/drive/admin/route/list': listOf(driveRoutes, {
    search: ['routeName', 'routeCode', 'startCity'],
    order: by('sortOrder'),
    view: (one, { scope }) => routeView(scope, one),
  }),
  'POST /api/v1/ec/drive/admin/route/save': saveIn(driveRoutes, route, { viewCount: 0 }),
  'PUT /api/v1/ec/drive/admin/route/status': changeIn(driveRoutes, { status: flag }),

  'GET /api/v1/ec/drive/admin/activity/list': listOf(driveActivities, {
    order: latestFirst,
    // The view's status is the derived one, which is why the form can send back "ended" for an
    // activity stored as open.
    view: (one, { scope }) => activityView(scope, one),
  }),
  'POST /api/v1/ec/drive/admin/activity/save': saveActivity,
  'PUT /api/v1/ec/drive/admin/activity/status': changeIn(driveActivities, { status: activityStatus }),

  'GET /api/v1/ec/drive/admin/activity/signups': pageOf(driveSignups, {
    filterBy: ['activityId'],
    order: signupOrder,
    view: signupView,
  }),
  'PUT /api/v1/ec/drive/admin/signup/status': ({ scope, input, read }) =>
    decideSignup(scope, input.id, read({ status: oneOf(DRIVE_SIGNUP_STATUS) }).status),

  'GET /api/v1/ec/drive/admin/share/list': listOf(driveShares, {
    filterBy: ['status'],
    order: (a, b) => waitingFirst(a, b) || newest(a, b),
    view: shareView,
  }),
  'PUT /api/v1/ec/drive/admin/share/status': decideShare,
})
