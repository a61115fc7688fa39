/*
 * Posts of visitors who look for companions, with who joined and what was said. Those of the self-drive pages
 * stand here too: they open on the same screen and are moderated with the others.
 */
import { maskPhone } from '../../../src/core/lib/phone'
import {
  BUDDY_STATUS,
  type BuddyJoinRequest,
  type BuddyMessage,
  type BuddyPost,
  type BuddyPostDetail,
  type BuddyPostWrite,
} from '../../../src/core/records/ec/buddies'
import type { Call } from '../../core/call'
import { daysUntil } from '../../core/days'
import { moveFile } from '../../core/files'
import { refuse } from '../../core/refusal'
import { maskName } from '../../core/visitors'
import { records, remembered, scopeOf, type Place, type Table } from '../../core/world'
import { seedMessages, seedPosts } from './buddySeeds'

export interface Joiner extends Omit<BuddyJoinRequest, 'postId'> {
  userId: number
}

export interface Post extends BuddyPostWrite, Pick<BuddyPost, 'status' | 'createTime' | 'viewCount'> {
  id: number
  userId: number
  userName: string
  /** DRIVE: looks for other cars. Its form promises that even those who travel together see masked numbers. */
  kind: 'TRAVEL' | 'DRIVE'
  imagesJson?: string
  joiners: Joiner[]
}

export interface Message extends BuddyMessage {
  id: number
  postId: number
}

const RECRUITING = 0
const ENDED = 2
const HIDDEN = 4
const BLOCKED = 2

const kept = records<Post>('id', seedPosts, '搭子帖不存在或已被删除')

/** One that still looked for people when its last day was over has ended. */
export function posts(place: Place): Table<Post> {
  const table = kept(place)
  const isOver = ({ goDate, days }: Post) => !!goDate && daysUntil(scopeOf(place), goDate) + days <= 0
  for (const post of table.where(({ status }) => status === RECRUITING)) if (isOver(post)) post.status = ENDED
  return table
}

export const messages = records<Message>('id', seedMessages, '留言不存在或已被删除')

/** Who uploaded the recordings that aren't in a message yet, by their addresses. */
export const recordings = remembered(() => new Map<string, number>())

export const isHidden = ({ status }: Post) => status === HIDDEN
export const isBlocked = ({ status }: Message) => status === BLOCKED

const isBy = ({ caller }: Call, { userId }: { userId: unknown }) => caller?.userId === userId
const moderates = (call: Call) => call.may('ec:buddy:manage')

/** A post that a moderator has hidden is gone for everybody else but its author. */
export function postFor(call: Call, id: unknown): Post {
  const post = posts(call).get(id)
  return isHidden(post) && !isBy(call, post) && !moderates(call) ? refuse(posts(call).missing) : post
}

/** What was said under a post, without what a moderator has blocked. */
export const messagesFor = (call: Call, { id }: Post): Message[] =>
  messages(call).where((message) => message.postId === id && (!isBlocked(message) || moderates(call)))

/** `post` is the one under which somebody spoke: its author has to know who is coming along. */
function nameFor(call: Call, one: { userId: unknown; userName: string }, post?: Post): string {
  const isCompanion = post && isBy(call, post) && post.joiners.some(({ userId }) => userId === one.userId)
  return isCompanion || isBy(call, one) || moderates(call) ? one.userName : maskName(one.userName)
}

/** Phone numbers are for those who travel together, as far as the post's form promised. */
function phoneFor(call: Call, post: Post, owner: { userId: unknown }, phone = ''): string | undefined {
  if (!phone || isBy(call, owner) || moderates(call)) return phone
  const isAuthor = isBy(call, post)
  const isCompanion = owner === post && post.joiners.some((joiner) => isBy(call, joiner))
  if (!isAuthor && !isCompanion) return undefined
  return post.kind === 'DRIVE' ? maskPhone(phone) : phone
}

/** A post in a list, as its reader may see it: the meeting point's name, and never where its author stood. */
export function postView(call: Call, post: Post): BuddyPost {
  const { joiners, kind: _kind, longitude: _longitude, latitude: _latitude, ...told } = post
  return {
    ...told,
    userName: nameFor(call, post),
    contactPhone: phoneFor(call, post, post, post.contactPhone),
    joinedNum: joiners.length,
    msgCount: messagesFor(call, post).length,
    statusText: BUDDY_STATUS[post.status],
  }
}

export const postDetail = (call: Call, post: Post): BuddyPostDetail => ({
  ...postView(call, post),
  joiners: post.joiners.map((joiner) => ({
    userId: joiner.userId,
    userName: nameFor(call, joiner, post),
    phone: phoneFor(call, post, joiner, joiner.phone),
  })),
  messages: messagesFor(call, post).map((message) => ({
    ...message,
    userName: nameFor(call, message, post),
  })),
})

const viewers = remembered(() => new Set<string>())

/** Whoever is signed in counts once, however often they look for an answer. */
export function countView(call: Call, post: Post): void {
  const viewer = call.caller && `${post.id} ${call.caller.userId}`
  if (viewer && viewers(call).has(viewer)) return
  if (viewer) viewers(call).add(viewer)
  post.viewCount++
}

const nameOf = ({ user }: Call) => user.realName || user.username

/** `kind` says which form it comes from, and so what was promised about phone numbers. */
export function publishPost(call: Call, written: BuddyPostWrite, kind: Post['kind']): Post {
  if (written.goDate && written.goDate < call.scope.day()) refuse('出发日期不能早于今天')
  return posts(call).add({
    ...written,
    kind,
    ...{ userId: call.user.userId, userName: nameOf(call), createTime: call.scope.time() },
    ...{ status: 0, viewCount: 0, joiners: [] },
  })
}

export function joinPost(call: Call, post: Post, joiner: Omit<Joiner, 'userId'>): void {
  if (isBy(call, post)) refuse('这是你自己发起的招募')
  if (post.joiners.some((one) => isBy(call, one))) refuse('你已经报名了')
  if (post.status !== RECRUITING) refuse(`该招募${BUDDY_STATUS[post.status]}，不能报名`)
  if (post.joiners.length >= post.expectNum) refuse('已满员')
  post.joiners.push({ ...joiner, userId: call.user.userId })
}

export const addMessage = (
  call: Call,
  post: Post,
  said: Pick<Message, 'msgType' | 'content' | 'voiceUrl' | 'voiceSeconds'>,
): Message =>
  messages(call).add({
    ...said,
    ...{ postId: post.id, userId: call.user.userId, userName: nameOf(call), status: 1 },
    createTime: call.scope.time(),
  })

/**
 * Each recording becomes one message, of who spoke it. Another address would make the phone of everybody who
 * listens ask a stranger's server.
 */
export function takeRecording(call: Call, url: string): void {
  if (recordings(call).get(url) !== call.user.userId) refuse('录音地址无效，请重新录制')
  recordings(call).delete(url)
}

/**
 * Players can't sign in, so an address is all that it takes to listen. From now on only those know it who are
 * still given the message.
 */
export function withdrawRecording(call: Call, message: Message): void {
  if (message.voiceUrl) message.voiceUrl = moveFile(call, message.voiceUrl)
}
