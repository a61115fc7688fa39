/*
 * Connects the routes for companion posts to the functions of the post book, grouped by who may
 * call them. Handlers parse the request with the field tables below; the book then decides what
 * this caller may see or do. Posts leave through `postView` or `postDetail`, which drop the
 * coordinates and mask names and phone numbers depending on the caller. A voice message takes two
 * calls: the upload notes who owns the new address, and the message then uses that note up.
 */
import {
  BUDDY_STATUS,
  GENDER_LIMITS,
  type BuddyMessageStatus,
  type BuddyPostWrite,
} from '../../../src/core/records/ec/buddies'
import { allow, guests, signedIn, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { distanceText, metresBetween } from '../../core/distance'
import { saveFile } from '../../core/files'
import {
  day,
  degrees,
  mobile,
  oneOf,
  optional,
  withMessage,
  text,
  integer,
  yuan,
  type Fields,
} from '../../core/input'
import { filtered, listOf, paged, pageOf } from '../../core/lists'
import { ownRecords } from '../../core/ownRecords'
import {
  addMessage,
  countView,
  isBlocked,
  isHidden,
  joinPost,
  messages,
  messagesFor,
  postDetail,
  postFor,
  posts,
  postView,
  publishPost,
  recordings,
  takeRecording,
  withdrawRecording,
  type Post,
} from './buddyBook'

const phone = withMessage('手机号格式不对', optional(mobile, ''))

/**
 * `days` starts at 1 because the book ends a recruiting post once the days until `goDate` plus
 * `days` reach 0: a one-day trip is open on its day (0 + 1) and over on the next (-1 + 1).
 */
const postFields: Fields<BuddyPostWrite> = {
  title: withMessage('标题为 1 到 60 字', text(60)),
  destName: withMessage('目的地 / 玩法为 1 到 40 字', text(40)),
  meetPoint: optional(text(40)),
  longitude: withMessage('经度应在 -180 到 180 之间', optional(degrees(180))),
  latitude: withMessage('纬度应在 -90 到 90 之间', optional(degrees(90))),
  goDate: optional(day),
  days: withMessage('行程天数须为 1 到 30 的整数', integer(1, 30)),
  budgetYuan: withMessage('人均预算最多两位小数', optional(yuan)),
  expectNum: withMessage('期望人数须为 1 到 50 的整数', integer(1, 50)),
  genderLimit: oneOf(GENDER_LIMITS) as Fields<BuddyPostWrite>['genderLimit'],
  content: optional(text(300)),
  contactPhone: phone,
}

/** The drivers' form has no gender limit and sends no coordinates. */
const { genderLimit: _gender, longitude: _longitude, latitude: _latitude, ...driverPostFields } = postFields

/**
 * The user id isn't read from the form: `joinPost` adds it from the signed-in user.
 */
const joinerFields = {
  userName: withMessage('请填个称呼', text(20)),
  phone,
  remark: optional(text(60)),
}

const voiceFields = {
  voiceUrl: text(100),
  voiceSeconds: integer(1, 60),
}

/** Undefined if the post or the visitor has no coordinates. */
function metresTo({ longitude, latitude }: Post, { query }: Call): number | undefined {
  // `Number('')` is 0, which would put a visitor with an empty parameter on the zero meridian, so
  // empty values become NaN. The text '0' is truthy and stays a valid coordinate.
  const lng = Number(query.lng || NaN)
  const lat = Number(query.lat || NaN)
  // The sum is NaN as soon as one of the two is, so one test covers both.
  if (longitude === undefined || latitude === undefined || Number.isNaN(lng + lat)) return undefined
  return metresBetween({ longitude, latitude }, { longitude: lng, latitude: lat })
}

/**
 * Takes the last message in table order, not the highest time. Blocked messages count for
 * moderators only, so the same post can sort differently for them.
 */
const lastMessageTime = (call: Call, post: Post) =>
  messagesFor(call, post).at(-1)?.createTime ?? post.createTime

/**
 * Compares times as text, so it depends on a format whose text order is also the order in time.
 */
const newest = (a: Post, b: Post) => b.createTime.localeCompare(a.createTime)

/** Posts that still recruit come before all others. */
const openFirst = (a: Post, b: Post) => Math.sign(a.status) - Math.sign(b.status)

/** Posts that still recruit come first, then the visitor's choice of order applies. */
function listPosts(call: Call) {
  // Posts without a distance go last under `near`. Between two of them, Infinity - Infinity is
  // NaN, which is falsy, so `newest` decides.
  const far = (post: Post) => metresTo(post, call) ?? Infinity
  const orders: Record<string, typeof newest> = {
    near: (a, b) => far(a) - far(b) || newest(a, b),
    active: (a, b) => lastMessageTime(call, b).localeCompare(lastMessageTime(call, a)),
  }
  const order = orders[call.query.sort ?? ''] ?? newest
  const rows = filtered(posts(call).all(), call, {
    search: ['title', 'destName', 'meetPoint'],
    only: (post) => !isHidden(post),
    // `openFirst` only separates status 0 from the higher ones: statuses 1 and 2 both have sign 1,
    // the difference is 0, and the chosen order applies.
    order: (a, b) => openFirst(a, b) || order(a, b),
  })
  return paged(rows, call, (post) => {
    // Needs the stored post, because the result of `postView` has no coordinates any more.
    const metres = metresTo(post, call)
    return { ...postView(call, post), distanceText: metres === undefined ? undefined : distanceText(metres) }
  })
}

function showPost(call: Call) {
  const post = postFor(call, call.params.id)
  // Runs after `postFor`, so a refused post gains no view, and before `postDetail`, so the reply
  // includes this one.
  if (call.caller?.userId !== post.userId && !call.hasRight('ec:buddy:manage')) countView(call, post)
  return postDetail(call, post)
}

function leaveMessage(call: Call): void {
  const { msgType } = call.read({ msgType: oneOf(['TEXT', 'VOICE'] as const) })
  const content =
    msgType === 'VOICE'
      ? call.read(voiceFields)
      : call.read({ content: withMessage('留言为 1 到 200 字', text(200)) })
  // Fields and post are checked before `takeRecording`, which deletes the upload's entry. In
  // another order, a refused message would cost the visitor the recording.
  const post = postFor(call, call.input.postId)
  if ('voiceUrl' in content) takeRecording(call, content.voiceUrl)
  addMessage(call, post, { msgType, ...content })
}

export const buddyArea: Area = {
  ...guests({
    'GET /api/v1/ec/buddy/list': listPosts,
    'GET /api/v1/ec/buddy/{id}': showPost,
    'GET /api/v1/ec/drive/buddy/list': listOf(posts, {
      search: ['title', 'destName', 'meetPoint', 'content'],
      only: (post) => post.kind === 'DRIVE' && !isHidden(post),
      order: (a, b) => openFirst(a, b) || newest(a, b),
      view: (post, call) => postView(call, post),
    }),
  }),
  ...signedIn({
    'GET /api/v1/ec/buddy/mine': listOf(ownRecords(posts), {
      order: newest,
      // There is no `only` filter here, so authors still find their own hidden posts.
      view: (post, call) => postView(call, post),
    }),
    'POST /api/v1/ec/buddy/publish': (call) => ({
      id: publishPost(call, call.read(postFields), 'TRAVEL').id,
      tip: '发布成功，有人报名或留言都会显示在这里',
    }),
    'POST /api/v1/ec/drive/buddy/publish': (call) => {
      // The form has no gender limit but a stored post needs one. The kind 'DRIVE' makes
      // `phoneFor` mask the numbers that author and companions see of each other.
      publishPost(call, { ...call.read(driverPostFields), genderLimit: 'ANY' }, 'DRIVE')
      return { tip: '发布成功，已显示在自驾搭子中' }
    },
    'POST /api/v1/ec/buddy/message': leaveMessage,
    'POST /api/v1/ec/buddy/join': (call) => {
      joinPost(call, postFor(call, call.input.postId), call.read(joinerFields))
      return { tip: '报名成功，可以和发起人联系了' }
    },
    'POST /api/v1/ec/buddy/voice/upload': async (call) => {
      const file = await saveFile(call, ['sound'], { maxMb: 5 })
      // Without this entry `takeRecording` refuses the address, even for the uploader.
      recordings(call).set(file.url, call.user.userId)
      return file
    },
  }),
  ...allow('ec:buddy:manage', {
    'GET /api/v1/ec/buddy/admin/list': pageOf(posts, {
      filterBy: ['status'],
      order: newest,
      view: (post, call) => postView(call, post),
    }),
    'POST /api/v1/ec/buddy/admin/status': (call) => {
      const { status } = call.read({ status: oneOf(BUDDY_STATUS) })
      const post = posts(call).change(call.input.id, { status })
      // Callers here are moderators, so `messagesFor` includes blocked messages and their
      // recordings move too.
      if (isHidden(post)) messagesFor(call, post).forEach((message) => withdrawRecording(call, message))
    },
    'POST /api/v1/ec/buddy/admin/message/status': (call) => {
      const { status } = call.read({ status: oneOf<BuddyMessageStatus>([1, 2]) })
      const message = messages(call).change(call.input.id, { status })
      // Text messages have no `voiceUrl` and stay as they are. Setting status 1 later doesn't
      // bring the old address back.
      if (isBlocked(message)) withdrawRecording(call, message)
      return message
    },
  }),
}
