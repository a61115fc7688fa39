import {
  BUDDY_STATUS,
  GENDER_LIMITS,
  type BuddyMessageStatus,
  type BuddyPostWrite,
} from '../../../src/core/records/ec/buddies'
import { allow, guests, signedIn, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { distanceText, metresBetween } from '../../core/distance'
import { keepFile } from '../../core/files'
import {
  day,
  degrees,
  mobile,
  oneOf,
  optional,
  saying,
  text,
  whole,
  yuan,
  type Fields,
} from '../../core/input'
import { filtered, listOf, paged, pageOf } from '../../core/kept'
import { own } from '../../core/own'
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

const phone = saying('手机号格式不对', optional(mobile, ''))

const written: Fields<BuddyPostWrite> = {
  title: saying('标题为 1 到 60 字', text(60)),
  destName: saying('目的地 / 玩法为 1 到 40 字', text(40)),
  meetPoint: optional(text(40)),
  longitude: saying('经度应在 -180 到 180 之间', optional(degrees(180))),
  latitude: saying('纬度应在 -90 到 90 之间', optional(degrees(90))),
  goDate: optional(day),
  days: saying('行程天数须为 1 到 30 的整数', whole(1, 30)),
  budgetYuan: saying('人均预算最多两位小数', optional(yuan)),
  expectNum: saying('期望人数须为 1 到 50 的整数', whole(1, 50)),
  genderLimit: oneOf(GENDER_LIMITS) as Fields<BuddyPostWrite>['genderLimit'],
  content: optional(text(300)),
  contactPhone: phone,
}

/** Who looks for other cars says nothing about companions, and names no coordinates. */
const { genderLimit: _gender, longitude: _longitude, latitude: _latitude, ...writtenByDriver } = written

const joiner = {
  userName: saying('请填个称呼', text(20)),
  phone,
  remark: optional(text(60)),
}

const spoken = {
  voiceUrl: text(100),
  voiceSeconds: whole(1, 60),
}

/** Nothing when either place isn't known. */
function metresTo({ longitude, latitude }: Post, { query }: Call): number | undefined {
  const [lng, lat] = [Number(query.lng || NaN), Number(query.lat || NaN)]
  if (longitude === undefined || latitude === undefined || Number.isNaN(lng + lat)) return undefined
  return metresBetween({ longitude, latitude }, { longitude: lng, latitude: lat })
}

const lastWord = (call: Call, post: Post) => messagesFor(call, post).at(-1)?.createTime ?? post.createTime

const newest = (a: Post, b: Post) => b.createTime.localeCompare(a.createTime)

/** Those that still look for people. */
const openFirst = (a: Post, b: Post) => Math.sign(a.status) - Math.sign(b.status)

/** What is open comes first, then as the visitor chose. */
function listed(call: Call) {
  const far = (post: Post) => metresTo(post, call) ?? Infinity
  const orders: Record<string, typeof newest> = {
    near: (a, b) => far(a) - far(b) || newest(a, b),
    active: (a, b) => lastWord(call, b).localeCompare(lastWord(call, a)),
  }
  const order = orders[call.query.sort ?? ''] ?? newest
  const rows = filtered(posts(call).all(), call, {
    search: ['title', 'destName', 'meetPoint'],
    only: (post) => !isHidden(post),
    order: (a, b) => openFirst(a, b) || order(a, b),
  })
  return paged(rows, call, (post) => {
    const metres = metresTo(post, call)
    return { ...postView(call, post), distanceText: metres === undefined ? undefined : distanceText(metres) }
  })
}

function read(call: Call) {
  const post = postFor(call, call.params.id)
  if (call.caller?.userId !== post.userId && !call.may('ec:buddy:manage')) countView(call, post)
  return postDetail(call, post)
}

function say(call: Call): void {
  const { msgType } = call.read({ msgType: oneOf(['TEXT', 'VOICE'] as const) })
  const said =
    msgType === 'VOICE' ? call.read(spoken) : call.read({ content: saying('留言为 1 到 200 字', text(200)) })
  const post = postFor(call, call.input.postId)
  if ('voiceUrl' in said) takeRecording(call, said.voiceUrl)
  addMessage(call, post, { msgType, ...said })
}

export const buddyArea: Area = {
  ...guests({
    'GET /api/v1/ec/buddy/list': listed,
    'GET /api/v1/ec/buddy/{id}': read,
    'GET /api/v1/ec/drive/buddy/list': listOf(posts, {
      search: ['title', 'destName', 'meetPoint', 'content'],
      only: (post) => post.kind === 'DRIVE' && !isHidden(post),
      order: (a, b) => openFirst(a, b) || newest(a, b),
      view: (post, call) => postView(call, post),
    }),
  }),
  ...signedIn({
    'GET /api/v1/ec/buddy/mine': listOf(own(posts), {
      order: newest,
      view: (post, call) => postView(call, post),
    }),
    'POST /api/v1/ec/buddy/publish': (call) => ({
      id: publishPost(call, call.read(written), 'TRAVEL').id,
      tip: '发布成功，有人报名或留言都会显示在这里',
    }),
    'POST /api/v1/ec/drive/buddy/publish': (call) => {
      publishPost(call, { ...call.read(writtenByDriver), genderLimit: 'ANY' }, 'DRIVE')
      return { tip: '发布成功，已显示在自驾搭子中' }
    },
    'POST /api/v1/ec/buddy/message': say,
    'POST /api/v1/ec/buddy/join': (call) => {
      joinPost(call, postFor(call, call.input.postId), call.read(joiner))
      return { tip: '报名成功，可以和发起人联系了' }
    },
    'POST /api/v1/ec/buddy/voice/upload': async (call) => {
      const kept = await keepFile(call, ['sound'], { most: 5 })
      recordings(call).set(kept.url, call.user.userId)
      return kept
    },
  }),
  ...allow('ec:buddy:manage', {
    'GET /api/v1/ec/buddy/admin/list': pageOf(posts, {
      same: ['status'],
      order: newest,
      view: (post, call) => postView(call, post),
    }),
    'POST /api/v1/ec/buddy/admin/status': (call) => {
      const { status } = call.read({ status: oneOf(BUDDY_STATUS) })
      const post = posts(call).change(call.input.id, { status })
      if (isHidden(post)) messagesFor(call, post).forEach((message) => withdrawRecording(call, message))
    },
    'POST /api/v1/ec/buddy/admin/message/status': (call) => {
      const { status } = call.read({ status: oneOf<BuddyMessageStatus>([1, 2]) })
      const message = messages(call).change(call.input.id, { status })
      if (isBlocked(message)) withdrawRecording(call, message)
      return message
    },
  }),
}
