/*
 * Keeps the routes, activities and signups of the drive section, with the rules for taking and
 * freeing places. Nothing stores a count of free places: each check and view adds up the people of
 * the signups that aren't cancelled, so changing a signup's status is enough to free or take
 * places. The view functions add such derived values to copies of the records. signUp,
 * cancelOwnSignup and decideSignup do all their checks before they write.
 */
import {
  DRIVE_ACTIVITY_STATUS,
  DRIVE_DIFFICULTY,
  DRIVE_SIGNUP_STATUS,
  type DriveActivity,
  type DriveActivityWrite,
  type DriveRoute,
  type DriveRouteWrite,
  type DriveSignup,
  type DriveSignupStatus,
  type DriveSignupWrite,
} from '../../../src/core/records/ec/drive'
import type { Caller } from '../../core/call'
import { refuse } from '../../core/refusal'
import { maskId } from '../../core/visitors'
import { records, type Scope } from '../../core/world'
import { orderBook } from '../../orders/orderBook'
import { activitySeeds, signupSeeds } from './activitySeeds'
import { ROUTE_SEEDS } from './routeSeeds'

interface Route extends DriveRouteWrite {
  id: number
  viewCount: number
}

export interface Activity extends DriveActivityWrite {
  id: number
  viewCount: number
}

/**
 * The description of the status is left out because signupView derives it from the code.
 */
export interface Signup extends Omit<DriveSignup, 'statusDesc'> {
  id: number
  userId: number
  /** For all people of the signup together. */
  feeYuan: number
}

/** Names for the codes of `DRIVE_ACTIVITY_STATUS` and `DRIVE_SIGNUP_STATUS`. */
export const ACTIVITY = { open: 1, confirmed: 2, ended: 3, cancelled: 4 } as const
export const SIGNUP = { waiting: 0, confirmed: 1, cancelled: 2 } as const

/**
 * Ids follow the order of the seeds, starting at 1, and other seeds refer to routes by these
 * numbers. Reordering the list would point them at different routes.
 */
export const driveRoutes = records<Route>(
  'id',
  () => ROUTE_SEEDS.map((route, index) => ({ ...route, id: index + 1 })),
  '线路不存在或已下架',
)
export const driveActivities = records<Activity>('id', activitySeeds, '活动不存在或已取消')
export const driveSignups = records<Signup>('id', signupSeeds, '报名记录不存在')

/**
 * The comparison is strict, so an id that is still text from a path matches nothing. Callers pass
 * the id of a record they have already found.
 */
const liveSignups = (scope: Scope, activityId: unknown) =>
  driveSignups(scope).where((one) => one.activityId === activityId && one.status !== SIGNUP.cancelled)

/** Signups that wait for confirmation count too. */
export const placesTaken = (scope: Scope, activityId: unknown): number =>
  liveSignups(scope, activityId).reduce((sum, { peopleCount }) => sum + peopleCount, 0)

/**
 * signupCount is a number of people, not of signups, over all activities of the route whatever
 * their status: activities with 5 and 3 people give 8.
 */
export const routeView = (scope: Scope, route: Route): DriveRoute => ({
  ...route,
  difficultyDesc: DRIVE_DIFFICULTY[route.difficulty],
  signupCount: driveActivities(scope)
    .where(({ routeId }) => routeId === route.id)
    .reduce((sum, { id }) => sum + placesTaken(scope, id), 0),
})

/** Until the deadline, or until the start if there is none. */
const isOpen = (scope: Scope, { status, signupDeadline, startTime }: Activity) =>
  status === ACTIVITY.open && scope.time() < (signupDeadline || startTime)

/** An activity past its end time counts as ended, even if the office hasn't set that status. */
export const statusNow = (scope: Scope, { status, endTime }: Activity): Activity['status'] =>
  status !== ACTIVITY.cancelled && endTime <= scope.time() ? ACTIVITY.ended : status

/**
 * signupOpen depends on status and time alone, so a full activity can have signupOpen true and
 * remain 0. Without a route, the picture, merchant and route name are undefined.
 */
export function activityView(scope: Scope, activity: Activity): DriveActivity {
  const status = statusNow(scope, activity)
  const route = driveRoutes(scope).find(activity.routeId)
  const joined = placesTaken(scope, activity.id)
  return {
    ...activity,
    status,
    joined,
    remain: Math.max(0, activity.quota - joined),
    signupOpen: isOpen(scope, activity),
    statusDesc: DRIVE_ACTIVITY_STATUS[status],
    coverImage: route?.coverImage,
    merchantName: route?.merchantName,
    route: route && { routeName: route.routeName },
  }
}

export const signupView = ({ userId: _visitor, ...signup }: Signup): DriveSignup => ({
  ...signup,
  statusDesc: DRIVE_SIGNUP_STATUS[signup.status],
})

function requirePlaces(scope: Scope, { id, quota }: Activity, people: number): void {
  // With a quota of 20 and 18 people signed up, 2 are left: a party of 2 fits and a party of 3 is
  // refused.
  const left = quota - placesTaken(scope, id)
  if (left <= 0) refuse('名额已满，请选择其他活动')
  if (people > left) refuse(`名额不足，仅剩 ${left} 位`)
}

/**
 * signUp and decideSignup use this to refuse a second live signup of the same visitor for an
 * activity.
 */
const liveSignupOf = (scope: Scope, activityId: unknown, userId: number) =>
  liveSignups(scope, activityId).find((one) => one.userId === userId)

export function signUp(scope: Scope, { userId }: Caller, request: DriveSignupWrite): Signup {
  const activity = driveActivities(scope).get(request.activityId)
  // Tested before isOpen, which is false for a cancelled activity too and would blame the
  // deadline.
  if (activity.status === ACTIVITY.cancelled) refuse('活动已取消')
  if (!isOpen(scope, activity)) refuse('报名已截止')
  if (liveSignupOf(scope, activity.id, userId)) refuse('您已报名该活动，可在「我的自驾报名」查看')
  requirePlaces(scope, activity, request.peopleCount)
  // The ID number is stored only in masked form. The fee is fixed at this moment and rounded to
  // cents: 19.9 yuan for 3 people gives 59.7. Later changes to the activity's price don't reach
  // it.
  return driveSignups(scope).add({
    ...request,
    idCard: request.idCard && maskId(request.idCard),
    userId,
    signupNo: orderBook(scope).nextNumber('ZJ'),
    feeYuan: Math.round(activity.feeYuan * request.peopleCount * 100) / 100,
    status: SIGNUP.waiting,
    signupTime: scope.time(),
  })
}

/** Frees the places. The client may call it again after a timeout: that changes nothing. */
export function cancelOwnSignup(scope: Scope, { userId }: Caller, activityId: unknown): void {
  const { id, startTime } = driveActivities(scope).get(activityId)
  const signup = liveSignupOf(scope, id, userId)
  // Comes before the check of the start time, so a repeated call succeeds even once the activity
  // has begun.
  if (!signup) return
  if (startTime <= scope.time()) refuse('活动已开始，不能取消报名')
  // The record stays in the list; placesTaken skips it from now on.
  signup.status = SIGNUP.cancelled
}

/** Saves the office's decision. A cancelled signup gave up its places, so it needs free ones again. */
export function decideSignup(scope: Scope, id: unknown, status: DriveSignupStatus): void {
  const signup = driveSignups(scope).get(id)
  const { activityId, userId, peopleCount } = signup
  const activity = driveActivities(scope).get(activityId)
  // Other decisions remain possible for a cancelled activity, such as cancelling its signups.
  if (status === SIGNUP.confirmed && activity.status === ACTIVITY.cancelled)
    refuse('活动已取消，不能确认报名')
  // A waiting signup already holds its places, so confirming it needs no check; counting it again
  // could refuse it for lack of room.
  if (signup.status === SIGNUP.cancelled && status !== SIGNUP.cancelled) {
    if (liveSignupOf(scope, activityId, userId)) refuse('该游客已重新报名，请处理新的报名')
    requirePlaces(scope, activity, peopleCount)
  }
  // Set last: while the signup still counts as cancelled, the checks above don't find it as the
  // visitor's live signup or count its own people.
  signup.status = status
}
