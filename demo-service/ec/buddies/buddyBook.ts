/*
 * Visitors' posts that look for companions, with those who joined and the messages. Posts of the self-drive pages
 * are stored here too: they share the detail page and the moderation.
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
import { records, perScope, scopeOf, type ScopeOrCall, type Table } from '../../core/world'
import { seedMessages, seedPosts } from './buddySeeds'

export interface Joiner extends Omit<BuddyJoinRequest, 'postId'> {
  userId: number
}

export interface Post extends BuddyPostWrite, Pick<BuddyPost, 'status' | 'createTime' | 'viewCount'> {
  id: number
  userId: number
  userName: string
  /** DRIVE: the author looks for other cars. Its form promises that companions see only masked phone numbers. */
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

const storedPosts = records<Post>('id', seedPosts, '搭子帖不存在或已被删除')

/** Ends the posts that still recruit after the last day of their trip. */
export function posts(scopeOrCall: ScopeOrCall): Table<Post> {
  const table = storedPosts(scopeOrCall)
  const isOver = ({ goDate, days }: Post) => !!goDate && daysUntil(scopeOf(scopeOrCall), goDate) + days <= 0
  for (const post of table.where(({ status }) => status === RECRUITING)) if (isOver(post)) post.status = ENDED
  return table
}

export const messages = records<Message>('id', seedMessages, '留言不存在或已被删除')

/** Uploaded recordings that aren't in a message yet: the uploader's user id by address. */
export const recordings = perScope(() => new Map<string, number>())

export const isHidden = ({ status }: Post) => status === HIDDEN
export const isBlocked = ({ status }: Message) => status === BLOCKED

const isBy = ({ caller }: Call, { userId }: { userId: unknown }) => caller?.userId === userId
const isModerator = (call: Call) => call.hasRight('ec:buddy:manage')

/** A hidden post counts as missing for everyone except its author and moderators. */
export function postFor(call: Call, id: unknown): Post {
  const post = posts(call).get(id)
  return isHidden(post) && !isBy(call, post) && !isModerator(call)
    ? refuse(posts(call).notFoundMessage)
    : post
}

/** Leaves out blocked messages, except for moderators. */
export const messagesFor = (call: Call, { id }: Post): Message[] =>
  messages(call).where((message) => message.postId === id && (!isBlocked(message) || isModerator(call)))

/** The author of `post` sees the full names of companions; other visitors see them masked. */
function nameFor(call: Call, one: { userId: unknown; userName: string }, post?: Post): string {
  const isCompanion = post && isBy(call, post) && post.joiners.some(({ userId }) => userId === one.userId)
  return isCompanion || isBy(call, one) || isModerator(call) ? one.userName : maskName(one.userName)
}

/** The author sees the phone numbers of companions, they see the author's. Drivers' posts mask them. */
function phoneFor(call: Call, post: Post, owner: { userId: unknown }, phone = ''): string | undefined {
  if (!phone || isBy(call, owner) || isModerator(call)) return phone
  const isAuthor = isBy(call, post)
  const isCompanion = owner === post && post.joiners.some((joiner) => isBy(call, joiner))
  if (!isAuthor && !isCompanion) return undefined
  return post.kind === 'DRIVE' ? maskPhone(phone) : phone
}

/** A post as visitors see it, without its coordinates: they are where the author stood. */
export function postView(call: Call, post: Post): BuddyPost {
  const { joiners, kind: _kind, longitude: _longitude, latitude: _latitude, ...rest } = post
  return {
    ...rest,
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

const viewers = perScope(() => new Set<string>())

/** Counts each signed-in user once; guests count at every view. */
export function countView(call: Call, post: Post): void {
  const viewer = call.caller && `${post.id} ${call.caller.userId}`
  if (viewer && viewers(call).has(viewer)) return
  if (viewer) viewers(call).add(viewer)
  post.viewCount++
}

const nameOf = ({ user }: Call) => user.realName || user.username

/** `kind` is the form that was used; it decides whether companions see whole phone numbers. */
export function publishPost(call: Call, written: BuddyPostWrite, kind: Post['kind']): Post {
  if (written.goDate && written.goDate < call.scope.day()) refuse('出发日期不能早于今天')
  return posts(call).add({
    ...written,
    kind,
    userId: call.user.userId,
    userName: nameOf(call),
    createTime: call.scope.time(),
    status: RECRUITING,
    viewCount: 0,
    joiners: [],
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
  message: Pick<Message, 'msgType' | 'content' | 'voiceUrl' | 'voiceSeconds'>,
): Message =>
  messages(call).add({
    ...message,
    postId: post.id,
    userId: call.user.userId,
    userName: nameOf(call),
    status: 1,
    createTime: call.scope.time(),
  })

/**
 * A recording can be used in one message, by its uploader. Other addresses are refused: the phone of every
 * listener would load from a foreign server.
 */
export function takeRecording(call: Call, url: string): void {
  if (recordings(call).get(url) !== call.user.userId) refuse('录音地址无效，请重新录制')
  recordings(call).delete(url)
}

/**
 * Audio players send no access token, so the address alone gives access to a recording. It moves to a new one, which
 * only users get who may still read the message.
 */
export function withdrawRecording(call: Call, message: Message): void {
  if (message.voiceUrl) message.voiceUrl = moveFile(call, message.voiceUrl)
}
