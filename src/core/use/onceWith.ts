import { computed, shallowReactive, shallowRef } from 'vue'
import { isRefusal } from '@/core/http'
import { failureSentence, type Tell } from './failure'
import { isLastWord, useRequestKeys } from './idempotency'
import { holdPressed } from './press'

interface Write<Reply, Found = unknown> {
  /**
   * What is asked for, without secrets. The same once more is the same request, also from a dialog that was
   * opened again.
   */
  request: unknown
  /** What it changes, such as the order's number. Another dialog for the same then knows of a lost answer. */
  about?: string
  send: (key: string) => Promise<Reply>
  /**
   * Reads the record afresh, shows it on the screen, and says whether the request is in it, or gives what it made
   * there. A later press may ask this once more: what it notes beside would belong to a press that is over.
   */
  isDone: () => Promise<Found | boolean | undefined>
  /** The sentence for a refusal that brings none. */
  failed: string
  /** Tells a refusal in another way than in passing. */
  tell?: Tell
  /** The service can't do it a second time, so that a lost answer may be asked for again. */
  answersAgain?: boolean
  /** Where the service expects keys of a form of its own. */
  makeKey?: () => string
}

interface NewRecord<Reply, Row> extends Omit<Write<Reply>, 'isDone'> {
  /** Reads the records that look like the new one. When there is one more than before, it is in. */
  alike: () => Promise<Row[]>
  /** The field that tells them apart: by it the new one is `found`, whatever else came or went meanwhile. */
  idField?: keyof Row
  /** Where something else than one more record says so. */
  isIn?: (now: Row[], before: Row[]) => boolean
  /** Reads the list behind again, after every end: without an answer, nobody knows what it should show. */
  reload: () => void
}

/** What was `found` stands for the reply when only the record says that it is done. */
type Done<Reply, Found = unknown> = { reply?: Reply; found?: Found } | undefined

/** For the button of a write while nobody knows how the last one ended. */
export const LOOK_AGAIN = '查询结果'

const NO_ANSWER = { title: '结果未知' }

const { withKey, forget } = useRequestKeys()
/** What got no answer and isn't in its record so far, by what it changes. */
const unanswered = new Map<unknown, Write<unknown>>()

/** How a console or the visitor app speaks of what got no answer. */
interface Voice {
  tell: Tell
  /** Stays until it is confirmed. */
  inform: (text: string, options: { title: string }) => Promise<unknown>
  ask: (text: string, options: { title: string; yes: string }) => Promise<boolean>
}

/** Makes the `useOnce` of the consoles (`once.ts`, which says how it is used) or of the visitor app. */
export const onceWith = ({ tell: usualTell, inform, ask }: Voice) =>
  /** `subject` is the `about` of all writes of a screen on which another one can be chosen, such as a tenant. */
  function useOnce(subject?: () => string) {
    const own = {}
    /** What got no answer and could not be read either, by what it changes. */
    const unread = shallowReactive(new Set<unknown>())
    const latest = shallowRef<unknown>(own)
    const unsure = computed(() => unread.has(subject ? subject() : latest.value))

    /** True in a condition exactly when it is done. `reply` is missing when only the record says so. */
    const once = <Reply, Found>(write: Write<Reply, Found>): Promise<Done<Reply, Found>> =>
      holdPressed(() => sendOnce(write), { isDone: Boolean })

    async function sendOnce<Reply, Found>(write: Write<Reply, Found>): Promise<Done<Reply, Found>> {
      const about = write.about ?? subject?.() ?? own
      latest.value = about
      takeOver(about, lineOf(write))
      const before = unanswered.get(about)
      const isSame = !!before && lineOf(before) === lineOf(write)
      if (before) {
        const onlyReads = unread.has(about)
        const found = await (onlyReads ? readTwice(about, before) : read(about, before))
        if (found) {
          const done = await finish(about, before, found)
          if (!isSame)
            await inform('刚才没有答复的操作已经生效，修改后的内容没有提交。请核对后再办理。', NO_ANSWER)
          return done as Done<Reply, Found>
        }
        if (found === undefined || onlyReads || !(isSame || (await maySendOther()))) return undefined
      }
      try {
        const reply = await withKey(lineOf(write), write.request, write.send, write.makeKey)
        unanswered.delete(about)
        return { reply }
      } catch (error) {
        const sentence = failureSentence(error, write.failed)
        if (isSame && isLastWord(error)) unanswered.delete(about)
        if (isRefusal(error)) return void (write.tell ?? usualTell)(sentence, 'error')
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
      isIn = (now, before) => now.length > before.length,
      reload,
      ...write
    }: NewRecord<Reply, Row>): Promise<Done<Reply, Row>> {
      const about = write.about ?? subject?.() // Another one may be chosen while the records are read.
      try {
        const before = await alike()
        const isDone = async () => {
          const now = await alike()
          return idField ? addedRow(now, before, idField) : isIn(now, before)
        }
        return await sendOnce({ ...write, about, isDone })
      } catch (error) {
        return void (write.tell ?? usualTell)(failureSentence(error, write.failed), 'error')
      } finally {
        reload()
      }
    }

    /** What the record has of it, or false; nothing when it can't be read. */
    async function read(about: unknown, { isDone }: Write<unknown>): Promise<unknown> {
      try {
        const found = (await isDone()) || false
        unread.delete(about)
        return found
      } catch (error) {
        unread.add(about)
        const reason = failureSentence(error, '查询失败')
        await inform(`服务没有答复，结果也没有查到（${reason}）。请稍后先查询结果，不要重复办理。`, NO_ANSWER)
        return undefined
      }
    }

    /** While somebody reads the notice, the service may come to its end. */
    async function readTwice(about: unknown, write: Write<unknown>): Promise<unknown> {
      const found = await read(about, write)
      if (found !== false) return found
      await inform('服务没有答复。目前没有查到刚才的操作，可能仍在处理。请核对后再重试。', NO_ANSWER)
      return read(about, write)
    }

    const maySendOther = () =>
      ask('刚才的操作仍没有查到，可能还在处理。现在提交不同的内容，两次可能都会生效。', {
        ...NO_ANSWER,
        yes: '仍要提交',
      })

    return { once, create, unsure }
  }

/** The same, left without an answer by a dialog that was closed since. */
function takeOver(about: unknown, line: string): void {
  const same = [...unanswered].find(([, write]) => lineOf(write) === line)
  if (!same || unanswered.has(about)) return
  unanswered.delete(same[0])
  unanswered.set(about, same[1])
}

const lineOf = ({ request }: Write<unknown>) => JSON.stringify(request)

function addedRow<Row>(now: Row[], before: Row[], idField: keyof Row): Row | undefined {
  const known = new Set(before.map((row) => row[idField]))
  return now.find((row) => !known.has(row[idField]))
}

async function finish(about: unknown, write: Write<unknown>, found: unknown): Promise<Done<unknown>> {
  const line = lineOf(write)
  const reply = write.answersAgain
    ? await withKey(line, write.request, write.send).catch(() => undefined)
    : undefined
  forget(line)
  unanswered.delete(about)
  return found === true ? { reply } : { reply, found }
}
