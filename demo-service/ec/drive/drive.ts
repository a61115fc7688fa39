/*
 * Answers the drive requests of visitors: browsing routes and activities is open to guests, while
 * signing up, cancelling and listing one's own signups need a signed-in user. Handlers read and
 * check the request here, then leave places, deadlines and fees to driveBook, which holds the
 * records shared with the office. Activities pass through shownActivity, which adapts driveBook's
 * view for visitors, except in mySignup, which attaches the stored activity.
 */
import {
  COMPANION_RELATIONS,
  type DriveActivity,
  type DriveCompanion,
  type DriveSignupReceipt,
  type DriveSignupWrite,
  type MyDriveSignup,
} from '../../../src/core/records/ec/drive'
import { guests, signedIn, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import {
  flag,
  idIn,
  arrayOf,
  matching,
  mobile,
  oneOf,
  optional,
  withMessage,
  text,
  integer,
  type Fields,
  objectOf,
} from '../../core/input'
import { by, listOf, recordFrom } from '../../core/lists'
import { ownRecords } from '../../core/ownRecords'
import { refuse } from '../../core/refusal'
import type { Scope } from '../../core/world'
import {
  ACTIVITY,
  activityView,
  cancelOwnSignup,
  driveActivities,
  driveRoutes,
  driveSignups,
  routeView,
  signUp,
  type Activity,
  type Signup,
} from './driveBook'

const companion: Fields<DriveCompanion> = {
  name: withMessage('请填写随行人员的姓名', text(40)),
  relation: oneOf(COMPANION_RELATIONS),
  phone: withMessage('随行人员的电话格式不正确', optional(mobile, '')),
}

/**
 * The ID number may be left out. If given, it is 15 digits, or 17 digits followed by a digit or a
 * capital X; a small x is refused.
 */
const signup: Fields<DriveSignupWrite> = {
  activityId: idIn(driveActivities),
  contactName: withMessage('请填写联系人', text(40)),
  contactPhone: withMessage('请填写正确的手机号', mobile),
  idCard: withMessage('身份证号应为 15 位或 18 位', optional(matching(/^(\d{15}|\d{17}[\dX])$/))),
  peopleCount: withMessage('出行人数为 1 到 20 人', integer(1, 20)),
  carCount: withMessage('车辆数为 1 到 10 辆', integer(1, 10)),
  carPlate: optional(text(20)),
  needCarPool: optional(flag, 0),
  companions: optional(arrayOf(objectOf(companion), 20)),
  emergencyContact: optional(text(40)),
  emergencyPhone: withMessage('紧急联系人电话格式不正确', optional(mobile)),
  foodPref: optional(text(100)),
  remark: optional(text(200)),
}

/** Tells visitors when signup is closed, and leaves out a route that is off the list. */
function shownActivity(scope: Scope, activity: Activity): DriveActivity {
  const view = activityView(scope, activity)
  // An activity without a route, or with one that isn't found, is treated like one whose route is
  // off the list.
  const isListed = driveRoutes(scope).find(view.routeId)?.status === 1
  // With a deadline of noon today and a start tomorrow, the status is still open this afternoon
  // but signupOpen is false, so the visitor reads 报名截止.
  const isClosed = view.status === ACTIVITY.open && !view.signupOpen
  return {
    ...view,
    ...(!isListed && { routeId: undefined, route: undefined }),
    statusDesc: isClosed ? '报名截止' : view.statusDesc,
  }
}

/** Upcoming activities begin with the next one, the other lists with the latest. */
function activities({ scope, query: { scope: period = 'all', routeId } }: Call): DriveActivity[] {
  // The status filter runs after shownActivity because only the view counts an activity past its
  // end time as ended.
  const rows = driveActivities(scope)
    .where((one) => !routeId || String(one.routeId) === routeId)
    .sort(by('startTime'))
    .map((one) => shownActivity(scope, one))
    .filter(({ status }) => period !== 'past' || status === ACTIVITY.ended)
  // Upcoming means that signup is open, so a confirmed activity that hasn't started is left out
  // here.
  return period === 'upcoming' ? rows.filter(({ signupOpen }) => signupOpen) : rows.reverse()
}

function route(call: Call) {
  const record = recordFrom(driveRoutes, call)
  // The text is the same as for a missing route, so a visitor can't tell the two apart.
  if (record.status !== 1) refuse('线路不存在或已下架')
  // Counted before the view is built, so the answer includes this visit.
  record.viewCount += 1
  return routeView(call.scope, record)
}

function activity(call: Call) {
  const record = recordFrom(driveActivities, call)
  record.viewCount += 1
  return shownActivity(call.scope, record)
}

function join({ scope, user, read }: Call): DriveSignupReceipt {
  // The fields are read before signUp runs, so a malformed request is refused before any rule
  // about places or deadlines.
  const { signupNo } = signUp(scope, user, read(signup))
  return { signupNo, tip: '报名成功，领队会在出发前与您电话确认' }
}

/**
 * The path names the activity, not the signup: a visitor has at most one live signup per activity,
 * and cancelOwnSignup looks it up.
 */
function cancel({ scope, user, params }: Call) {
  cancelOwnSignup(scope, user, params.activityId)
  return { tip: '已取消报名，名额已释放' }
}

function mySignup({ id, userId: _self, ...signup }: Signup, { scope }: Call): MyDriveSignup {
  const activity = driveActivities(scope).find(signup.activityId)
  return { ...signup, signupId: id, activity }
}

export const driveArea: Area = {
  ...guests({
    'GET /api/v1/ec/drive/route/list': listOf(driveRoutes, {
      search: ['routeName', 'startCity', 'endCity'],
      filterBy: ['difficulty'],
      only: ({ status }) => status === 1,
      order: by('sortOrder'),
      view: (one, { scope }) => routeView(scope, one),
    }),
    'GET /api/v1/ec/drive/route/{id}': route,
    'GET /api/v1/ec/drive/activity/list': activities,
    'GET /api/v1/ec/drive/activity/{id}': activity,
  }),
  ...signedIn({
    'GET /api/v1/ec/drive/activity/mine': listOf(ownRecords(driveSignups), { view: mySignup }),
    'POST /api/v1/ec/drive/activity/signup': join,
    'POST /api/v1/ec/drive/activity/cancel/{activityId}': cancel,
  }),
}
