import {
  DRIVE_ACTIVITY_STATUS,
  DRIVE_DIFFICULTY,
  DRIVE_SIGNUP_STATUS,
  type DriveActivityWrite,
  type DriveRouteWrite,
} from '../../../src/core/records/ec/drive'
import { allow, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { isDay } from '../../core/days'
import { moveFile } from '../../core/files'
import {
  flag,
  idIn,
  matching,
  oneOf,
  optional,
  saying,
  text,
  whole,
  yuan,
  type Fields,
  type Reader,
} from '../../core/input'
import { by, changeIn, listOf, pageOf, saveIn } from '../../core/kept'
import { refuse } from '../../core/refusal'
import {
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

/** Kilometres and hours have no more decimals than money. */
const measure = yuan

const route: Fields<DriveRouteWrite> = {
  routeName: saying('请填写线路名称，最多 60 字', text(60)),
  routeCode: optional(text(40)),
  startCity: optional(text(40)),
  endCity: optional(text(40)),
  totalKm: saying('总里程最多两位小数', measure),
  driveHours: saying('驾驶小时最多两位小数', measure),
  bestSeason: optional(text(40)),
  difficulty: oneOf(DRIVE_DIFFICULTY) as Reader<DriveRouteWrite['difficulty']>,
  coverImage: optional(text(500)),
  summary: optional(text(200)),
  content: optional(text(5000)),
  merchantName: optional(text(60)),
  contactPhone: optional(text(30)),
  address: optional(text(200)),
  sortOrder: whole(),
  status: flag,
}

/** "2027-01-31 08:30:00" */
const moment: Reader<string> = (value, name, call) => {
  const written = matching(/^\S{10} ([01]\d|2[0-3]):[0-5]\d:[0-5]\d$/)(value, name, call)
  return isDay(written.slice(0, 10)) ? written : refuse('日期不存在')
}

const activityStatus = oneOf(DRIVE_ACTIVITY_STATUS) as Reader<DriveActivityWrite['status']>

const activity: Fields<DriveActivityWrite> = {
  activityTitle: saying('请填写活动标题，最多 60 字', text(60)),
  routeId: optional(idIn(driveRoutes)),
  quota: saying('名额为 1 到 500 的整数', whole(1, 500)),
  startTime: saying('请填写开始时间', moment),
  endTime: saying('请填写结束时间', moment),
  signupDeadline: saying('报名截止时间不正确', optional(moment)),
  feeYuan: saying('费用最多两位小数', yuan),
  gatherPoint: optional(text(100)),
  contactName: optional(text(40)),
  contactPhone: optional(text(30)),
  content: optional(text(5000)),
  status: activityStatus,
}

const saveRecord = saveIn(driveActivities, activity, { viewCount: 0 })

function saveActivity(call: Call) {
  const { startTime, endTime, signupDeadline = '', quota, status } = call.read(activity)
  if (endTime < startTime) refuse('结束时间不能早于开始时间')
  if (signupDeadline > startTime) refuse('报名截止不能晚于开始时间')
  const known = driveActivities(call).find(call.input.id)
  const taken = placesTaken(call.scope, known?.id)
  if (quota < taken) refuse(`已有 ${taken} 人报名，名额不能少于 ${taken}`)
  // The form shows an ended trip as over, though nobody has said so: postponed, it is open again.
  const said = known && status === 3 && statusNow(call.scope, known) === 3 && known.status
  const saved = saveRecord(call)
  if (said) driveActivities(call).change(known.id, { status: said })
  return saved
}

const latestFirst = (a: Activity, b: Activity) => b.startTime.localeCompare(a.startTime)

/** What still waits for the office stands first. */
const waitingFirst = (a: { status: number }, b: { status: number }) =>
  Number(b.status === 0) - Number(a.status === 0)

const signupOrder = (a: Signup, b: Signup) => waitingFirst(a, b) || b.signupTime.localeCompare(a.signupTime)

/** Who has seen a share that is taken down knows where its pictures were: they are there no longer. */
function decideShare(call: Call): void {
  const { status } = call.read({ status: oneOf<Share['status']>([1, 2]) })
  const share = driveShares(call).change(call.input.id, { status })
  if (isPublic(share) || !share.imagesJson) return
  const pictures: string[] = JSON.parse(share.imagesJson)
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
    view: (one, { scope }) => activityView(scope, one),
  }),
  'POST /api/v1/ec/drive/admin/activity/save': saveActivity,
  'PUT /api/v1/ec/drive/admin/activity/status': changeIn(driveActivities, { status: activityStatus }),

  'GET /api/v1/ec/drive/admin/activity/signups': pageOf(driveSignups, {
    same: ['activityId'],
    order: signupOrder,
    view: signupView,
  }),
  'PUT /api/v1/ec/drive/admin/signup/status': ({ scope, input, read }) =>
    decideSignup(scope, input.id, read({ status: oneOf(DRIVE_SIGNUP_STATUS) }).status),

  'GET /api/v1/ec/drive/admin/share/list': listOf(driveShares, {
    same: ['status'],
    order: (a, b) => waitingFirst(a, b) || newest(a, b),
    view: shareView,
  }),
  'PUT /api/v1/ec/drive/admin/share/status': decideShare,
})
