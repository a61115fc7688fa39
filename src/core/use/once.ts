import { computed, shallowReactive, shallowRef } from 'vue'
import { isRefusal } from '@/core/http'
import { failureSentence } from './failure'
import { isLastWord, useRequestKeys } from './idempotency'
import { holdPressed } from './press'
import { tellDone, voice, type Said, type Tell } from './voice'

interface Write<Reply, Found = unknown> {
  /**
   * What is asked for, without secrets. The same once more is the same request, also from a dialog that was
   * opened again.
   */
  request: unknown
  /**
   * What it changes, such as the order's number. Another dialog for the same then knows of a lost answer. Where each
   * has a list of their own, it names whose it is: the next one to sign in on this page asked for nothing.
   */
  about?: string
  send: (key: string) => Promise<Reply>
  /**
   * Reads the record afresh, shows it on the screen, and says whether the request is in it, or gives what it made
   * there. A later press may ask this once more: what it notes beside would belong to a press that is over.
   */
  isDone: () => Promise<Found | boolean | undefined>
  /** Told only when this request is done, not when an earlier one turns out to be. */
  said?: Said<Reply>
  /** The sentence for a refusal that brings none. */
  failed: string
  /** Tells a refusal in another way than in passing. */
  tell?: Tell
  /** The service can't do it a second time, so that a lost answer may be asked for again. */
  answersAgain?: boolean
  /** Where the service expects keys of a form of its own. */
  makeKey?: () => string
}

/** What is remembered of it while nobody answers. */
type Sent = Omit<Write<unknown>, 'said'>

interface NewRecord<Reply, Row> extends Omit<Write<Reply>, 'isDone'> {
  /**
   * Reads the records that look like the new one. When there is one more than before, it is in; when nobody knows
   * what was there before, its author is asked about them.
   */
  alike: () => Promise<Row[]>
  /** The field that tells them apart: by it the new one is `found`, whatever else came or went meanwhile. */
  idField?: keyof Row
  /** Where something else says so, or gives the new one: then nothing is sent before they could be read. */
  isIn?: (now: Row[], before: Row[]) => Row | boolean | undefined
  /** One for the same was sent from a page that was left since, and nobody knows what came of it. */
  wasSent?: boolean
  /** Reads the list behind again, after every end: without an answer, nobody knows what it should show. */
  reload: () => void
}

/**
 * What was `found` stands for the reply when only the record says that it is done. `isOther` when that is an
 * earlier request, which had got no answer: this one was not sent.
 */
export type Done<Reply, Found = unknown> = { reply?: Reply; found?: Found; isOther?: boolean } | undefined

/** For the button of a write while nobody knows how the last one ended. */
export const LOOK_AGAIN = '查询结果'

const NO_ANSWER = { title: '结果未知' }
/** So long somebody who adds a record waits for the list of those that are there. */
const LONGEST_LOOK_MS = 2000

const { withKey, forget } = useRequestKeys()
/** What got no answer and isn't in its record so far, by what it changes. */
const unanswered = new Map<unknown, Sent>()

/** As after a reload. */
export function forgetUnanswered(): void {
  unanswered.clear()
  forget()
}

/**
 * For what must not happen twice: money that moves, a handover, a new entry. When nobody answers, the record
 * is read, and the screen goes on if the request turns out to be done. A record without it proves nothing,
 * for the service may still be at work: so it is read again before anything more is sent.
 *
 *     const { once, unsure } = useOnce()
 *
 *     const done = await once({
 *       request,
 *       send: (key) => cardApi.refund(request, key),
 *       isDone: async () => (await cardApi.detail(cardNo)).refundStatus === 1,
 *       said: '已退卡',
 *       failed: '退卡失败',
 *     })
 *     if (done) emit('refunded')
 *
 * A new record, whatever it is, goes through `create`. It asks for no more than the records alike, which a
 * keyword alone doesn't find: another one whose name contains it would be taken for the one that got no answer.
 *
 *     const done = await create({
 *       request: body,
 *       send: () => ecGuideApi.createRoute(body),
 *       alike: async () => (await ecGuideApi.routes()).filter(({ name }) => name === body.name),
 *       reload: () => emit('reload'),
 *       failed: '保存失败',
 *     })
 *
 * With `idField: 'id'` beside `alike`, `done.found` is the new record wherever `done.reply` got lost.
 *
 * While `unsure`, the record could not be read either. The next press then only reads, and its button says
 * so: `unsure ? LOOK_AGAIN : '确认退卡'`. Where the screen lets its user choose what is changed, `unsure` must
 * follow the choice: `useOnce(() => `modules of ${tenantId.value}`)`.
 */
export function useOnce(subject?: () => string) {
  const own = {}
  /** What got no answer and could not be read either, by what it changes. */
  const unread = shallowReactive(new Set<unknown>())
  const latest = shallowRef<unknown>(own)
  const unsure = computed(() => unread.has(subject ? subject() : latest.value))

  /** True in a condition exactly when it is done. `reply` is missing when only the record says so. */
  const once = <Reply, Found>(write: Write<Reply, Found>): Promise<Done<Reply, Found>> =>
    holdPressed(() => sendAndTell(write), { isDone: Boolean })

  async function sendAndTell<Reply, Found>(write: Write<Reply, Found>): Promise<Done<Reply, Found>> {
    const done = await sendOnce(write)
    if (done && !done.isOther) tellDone(write.said, done.reply)
    return done
  }

  async function sendOnce<Reply, Found>(write: Write<Reply, Found>): Promise<Done<Reply, Found>> {
    const about = write.about ?? subject?.() ?? own
    latest.value = about
    const line = lineOf(about, write)
    takeOver(about, line)
    const before = unanswered.get(about)
    const isSame = !!before && lineOf(about, before) === line
    if (before) {
      const onlyReads = unread.has(about)
      const found = await (onlyReads ? readTwice(about, before) : read(about, before))
      if (found) {
        const done = (await finish(about, before, found)) as Done<Reply, Found>
        if (isSame) return done
        await voice.inform('刚才没有答复的操作已经生效，修改后的内容没有提交。请核对后再办理。', NO_ANSWER)
        return { ...done, isOther: true }
      }
      if (found === undefined || onlyReads || !(isSame || (await maySendOther()))) return undefined
    }
    try {
      const reply = await withKey(line, write.request, write.send, write.makeKey)
      unanswered.delete(about)
      return { reply }
    } catch (error) {
      const sentence = failureSentence(error, write.failed)
      if (isSame && isLastWord(error)) unanswered.delete(about)
      if (isRefusal(error)) return void (write.tell ?? voice.tell)(sentence, 'error')
    }
    unanswered.set(about, write)
    const found = await readTwice(about, write)
    return found ? ((await finish(about, write, found)) as Done<Reply, Found>) : undefined
  }

  /** `once` for a new record. */
  const create = <Reply, Row>(record: NewRecord<Reply, Row>): Promise<Done<Reply, Row>> =>
    holdPressed(() => createOnce(record), { isDone: Boolean })

  async function createOnce<Reply, Row>({
    alike,
    idField,
    isIn,
    wasSent,
    reload,
    ...write
  }: NewRecord<Reply, Row>): Promise<Done<Reply, Row>> {
    const about = write.about ?? subject?.() // Another one may be chosen while the records are read.
    const isLost = wasSent && !unanswered.has(about)
    try {
      const first = isLost ? Promise.resolve(undefined) : alike()
      let before = await (isIn ? first : inTime(first))
      const isDone = async () => {
        const now = await alike()
        // It was asked for before anything was sent, however late it comes.
        before ??= await first.catch(() => undefined)
        if (before) return idField ? addedRow(now, before, idField) : (isIn ?? isLonger)(now, before)
        before = now
        if (!now.length || !(await isTheNewOne(now.length))) return false
        return now.length === 1 ? now[0] : true // Which of several it is, nobody has said.
      }
      // What exactly it asked for is gone with its page, and so is its key: nothing is sent before somebody agrees.
      if (isLost) unanswered.set(about, { ...write, request: undefined, isDone })
      return await sendAndTell({ ...write, about, isDone })
    } catch (error) {
      return void (write.tell ?? voice.tell)(failureSentence(error, write.failed), 'error')
    } finally {
      reload()
    }
  }

  /** What the record has of it, or false; nothing when it can't be read. */
  async function read(about: unknown, { isDone }: Sent): Promise<unknown> {
    try {
      const found = (await isDone()) || false
      unread.delete(about)
      return found
    } catch (error) {
      unread.add(about)
      const reason = failureSentence(error, '查询失败')
      await voice.inform(
        `服务没有答复，结果也没有查到（${reason}）。请稍后先查询结果，不要重复办理。`,
        NO_ANSWER,
      )
      return undefined
    }
  }

  /** While somebody reads the notice, the service may come to its end. */
  async function readTwice(about: unknown, write: Sent): Promise<unknown> {
    const found = await read(about, write)
    if (found !== false) return found
    await voice.inform('服务没有答复。目前没有查到刚才的操作，可能仍在处理。请核对后再重试。', NO_ANSWER)
    return read(about, write)
  }

  const maySendOther = () =>
    voice.ask('刚才的操作仍没有查到，可能还在处理。现在提交不同的内容，两次可能都会生效。', {
      ...NO_ANSWER,
      yes: '仍要提交',
    })

  return { once, create, unsure }
}

/** The same, left without an answer by a dialog that was closed since. */
function takeOver(about: unknown, line: string): void {
  const same = [...unanswered].find(([its, write]) => lineOf(its, write) === line)
  if (!same || unanswered.has(about)) return
  unanswered.delete(same[0])
  unanswered.set(about, same[1])
}

/** What has no name of its own is known by its request alone, whichever dialog sent it. */
const lineOf = (about: unknown, { request }: Sent) => JSON.stringify([about, request])

const isLonger = (now: unknown[], before: unknown[]) => now.length > before.length

/** Nothing when it can't be read, or takes too long: that must keep nobody from booking. */
const inTime = <Row>(rows: Promise<Row[] | undefined>): Promise<Row[] | undefined> =>
  Promise.race([
    rows.catch((error) => void failureSentence(error, '')),
    new Promise<undefined>((resolve) => setTimeout(resolve, LONGEST_LOOK_MS)),
  ])

const isTheNewOne = (count: number) =>
  voice.ask(
    `服务没有答复，但查到 ${count} 条与刚才填写的内容相同的记录。如果是刚才提交的，就不要再提交一次。`,
    { ...NO_ANSWER, yes: '是刚才提交的' },
  )

function addedRow<Row>(now: Row[], before: Row[], idField: keyof Row): Row | undefined {
  const known = new Set(before.map((row) => row[idField]))
  return now.find((row) => !known.has(row[idField]))
}

async function finish(about: unknown, write: Sent, found: unknown): Promise<Done<unknown>> {
  const line = lineOf(about, write)
  const reply = write.answersAgain
    ? await withKey(line, write.request, write.send).catch(() => undefined)
    : undefined
  forget(line)
  unanswered.delete(about)
  return found === true ? { reply } : { reply, found }
}
