/*
 * Sends requests that must not be done twice: payments, refunds, handovers, new records.
 *
 * The service may have done a request even if its response was lost. Sending it again could refund twice. So the
 * record is read first. If it shows the result, the screen goes on as after a response. If not, the service may still
 * be working on it: a notice says so, and the record is read once more before anything else is sent.
 *
 *     const { once, isResultUnknown } = useOnce()
 *
 *     const done = await once({
 *       request,
 *       send: (key) => cardApi.refund(request, key),
 *       isDone: async () => (await cardApi.detail(cardNo)).refundStatus === 1,
 *       successMessage: '已退卡',
 *       failed: '退卡失败',
 *     })
 *     if (done) emit('refunded')
 *
 * A new record goes through `create`. It needs no `isDone`: one more record like it means that it was saved.
 *
 *     const done = await create({
 *       request: body,
 *       send: () => ecGuideApi.createRoute(body),
 *       findSimilar: async () => (await ecGuideApi.routes()).filter(({ name }) => name === body.name),
 *       reload: () => emit('reload'),
 *       failed: '保存失败',
 *     })
 *
 * `findSimilar` compares exactly, as above. A search by keyword alone would also find records whose name only contains
 * the new name, and one of them would be mistaken for the new record.
 *
 * `isResultUnknown` is true while the record can't be read either. The next click then only reads it, and the button
 * says so: `isResultUnknown ? CHECK_RESULT : '确认退卡'`.
 *
 * For changes that do no harm when they are done twice, `attempt` is enough. For a form that edits records, use
 * `useRecordForm`, which calls `create` itself. Requests without a response are remembered until the page is reloaded.
 */
import { computed, shallowReactive, shallowRef } from 'vue'
import { isRefusal } from '@/core/http'
import { failureMessage } from './failure'
import { isFinalRefusal, lastingKeys } from './idempotency'
import { withClickLock } from './clickGuard'
import { showSuccess, feedback, type SuccessMessage, type ShowMessage } from './feedback'

interface Write<Reply, Found = unknown> {
  /**
   * The content of the request, without secrets. Equal content counts as the same request, also when it comes from a
   * dialog that was closed and opened again.
   */
  request: unknown
  /**
   * What the request changes, such as an order's number. If a request gets no response, its result is checked before
   * another one with the same `about` is sent, even by another dialog. For a user's own list, `about` contains the
   * user's id: the next user on this page has sent nothing.
   */
  about?: string
  /** `key` is the idempotency key. It stays the same when the same request is sent again. */
  send: (key: string) => Promise<Reply>
  /**
   * Reads the record again, shows it on the screen, and returns whether it contains the request, or the record that
   * the request has created. A later click may call it, so it must not set variables that belong to this click.
   */
  isDone: () => Promise<Found | boolean | undefined>
  /** The message after success. Not shown when an earlier request turns out to be done instead. */
  successMessage?: SuccessMessage<Reply>
  /** The message for a refusal, if the service sends none. */
  failed: string
  /** Shows a refusal in another way than as a toast. */
  showMessage?: ShowMessage
  /** The service does this request only once, even if it is sent again. So a lost response can be fetched that way. */
  isIdempotent?: boolean
  /** For services that expect keys in a format of their own. */
  makeKey?: () => string
}

/** What is remembered of a request without a response. */
type SentWrite = Omit<Write<unknown>, 'successMessage'>

interface NewRecord<Reply, Row> extends Omit<Write<Reply>, 'isDone'> {
  /**
   * Reads the records that look like the new one. One more than before means that the new one was saved. If they
   * couldn't be read before the request, the user is asked whether the new record is among them.
   */
  findSimilar: () => Promise<Row[]>
  /** The field that identifies a record. With it, `found` is the new record even if others were added or deleted. */
  idField?: keyof Row
  /**
   * Replaces the comparison of the two lists: returns the new record, or whether it was saved. The request is then sent
   * only after the list `before` has been read.
   */
  findAdded?: (now: Row[], before: Row[]) => Row | boolean | undefined
  /** Loads the screen's list again, also after a failure: if only the response was lost, the record is saved. */
  reload: () => void
}

/**
 * Undefined unless the request was done. `reply` is missing when only the record shows it; `found` is then the record
 * that `isDone` has returned, if any. `isEarlierRequest` means that an earlier request turned out to be done, and this
 * one was not sent.
 */
export type Done<Reply, Found = unknown> =
  { reply?: Reply; found?: Found; isEarlierRequest?: boolean } | undefined

/** The text of the button while `isResultUnknown` is true. */
export const CHECK_RESULT = '查询结果'

const UNKNOWN_RESULT = { title: '结果未知' }
/** How long a new record waits for the list of existing ones. */
const MAX_LIST_WAIT_MS = 2000

const { withKey, clearKeys } = lastingKeys
/** Requests that got no response, and whose result hasn't been found yet; by `about`. */
const unanswered = new Map<unknown, SentWrite>()

/** For tests: clears everything, as a reload of the page does. */
export function clearUnanswered(): void {
  unanswered.clear()
  clearKeys()
}

/**
 * Returns `once`, `create` and `isResultUnknown`; the head of this file explains them. If the user can choose what to
 * change, `subject` returns the current choice. It is the default for `about`, and `isResultUnknown` is true only for
 * this choice: `useOnce(() => `modules of ${tenantId.value}`)`.
 */
export function useOnce(subject?: () => string) {
  /** Replaces `about` on a screen that sets neither `about` nor `subject`. */
  const unnamedSubject = {}
  /** Each `about` whose request got no response, and whose record can't be read either. */
  const unreadable = shallowReactive(new Set<unknown>())
  const latestAbout = shallowRef<unknown>(unnamedSubject)
  const isResultUnknown = computed(() => unreadable.has(subject ? subject() : latestAbout.value))

  /** Sends the request, unless it turns out to be done already. The result is truthy exactly when it is done. */
  const once = <Reply, Found>(write: Write<Reply, Found>): Promise<Done<Reply, Found>> =>
    withClickLock(() => sendAndShowSuccess(write), { isDone: Boolean })

  async function sendAndShowSuccess<Reply, Found>(write: Write<Reply, Found>): Promise<Done<Reply, Found>> {
    const done = await sendOnce(write)
    if (done && !done.isEarlierRequest) showSuccess(write.successMessage, done.reply)
    return done
  }

  async function sendOnce<Reply, Found>(write: Write<Reply, Found>): Promise<Done<Reply, Found>> {
    const about = write.about ?? subject?.() ?? unnamedSubject
    latestAbout.value = about
    const id = requestId(about, write)
    adoptFromClosedDialog(about, id)

    const earlier = unanswered.get(about)
    const isSameRequest = !!earlier && requestId(about, earlier) === id
    if (earlier) {
      const { done, maySend } = await settle(about, earlier, isSameRequest)
      if (!maySend) return done as Done<Reply, Found>
    }

    try {
      const reply = await withKey(id, write.request, write.send, write.makeKey)
      unanswered.delete(about)
      return { reply }
    } catch (error) {
      const sentence = failureMessage(error, write.failed)
      if (isSameRequest && isFinalRefusal(error)) unanswered.delete(about)
      if (isRefusal(error)) {
        showFailure(sentence, write.showMessage)
        return undefined
      }
    }
    unanswered.set(about, write)
    const found = await readTwice(about, write)
    return found ? ((await finish(about, write, found)) as Done<Reply, Found>) : undefined
  }

  /** Finds out whether an earlier request without a response was done, before another one may be sent. */
  async function settle(
    about: unknown,
    earlier: SentWrite,
    isSameRequest: boolean,
  ): Promise<{ done?: Done<unknown>; maySend?: boolean }> {
    const onlyReads = unreadable.has(about) // The button said "查询结果".
    const found = await (onlyReads ? readTwice(about, earlier) : read(about, earlier))
    if (found) {
      const done = await finish(about, earlier, found)
      if (isSameRequest) return { done }
      await feedback.showNotice(
        '刚才没有答复的操作已经生效，修改后的内容没有提交。请核对后再办理。',
        UNKNOWN_RESULT,
      )
      return { done: { ...done, isEarlierRequest: true } }
    }
    const isUnknown = found === undefined
    if (isUnknown || onlyReads) return { maySend: false }
    return { maySend: isSameRequest || (await maySendOther()) }
  }

  /** Sends a new record, unless it turns out to be saved already. */
  const create = <Reply, Row>(record: NewRecord<Reply, Row>): Promise<Done<Reply, Row>> =>
    withClickLock(() => createOnce(record), { isDone: Boolean })

  async function createOnce<Reply, Row>({
    findSimilar,
    idField,
    findAdded,
    reload,
    ...write
  }: NewRecord<Reply, Row>): Promise<Done<Reply, Row>> {
    // Before anything else: the user may choose another subject while the records are read.
    const about = write.about ?? subject?.()
    try {
      const firstRead = findSimilar()
      let before = await (findAdded ? firstRead : inTime(firstRead))
      const isDone = async () => {
        const now = await findSimilar()
        // The first read began before the request was sent. So its result is valid, even if it came late.
        before ??= await firstRead.catch(() => undefined)
        if (before) {
          if (idField) return addedRow(now, before, idField)
          return findAdded ? findAdded(now, before) : now.length > before.length
        }
        before = now // The user is asked only once. Later reads compare with these records.
        if (!now.length || !(await isTheNewOne(now.length))) return false
        return now.length === 1 ? now[0] : true // Among several records, the new one can't be identified.
      }
      return await sendAndShowSuccess({ ...write, about, isDone })
    } catch (error) {
      showFailure(failureMessage(error, write.failed), write.showMessage)
      return undefined
    } finally {
      reload()
    }
  }

  /** Returns what `isDone` has found, false if nothing, and undefined if the record can't be read. */
  async function read(about: unknown, { isDone }: SentWrite): Promise<unknown> {
    try {
      const found = (await isDone()) || false
      unreadable.delete(about)
      return found
    } catch (error) {
      unreadable.add(about)
      const reason = failureMessage(error, '查询失败')
      await feedback.showNotice(
        `服务没有答复，结果也没有查到（${reason}）。请稍后先查询结果，不要重复办理。`,
        UNKNOWN_RESULT,
      )
      return undefined
    }
  }

  /** Reads again after the user has closed the notice: the service may have finished meanwhile. */
  async function readTwice(about: unknown, write: SentWrite): Promise<unknown> {
    const found = await read(about, write)
    if (found !== false) return found
    await feedback.showNotice(
      '服务没有答复。目前没有查到刚才的操作，可能仍在处理。请核对后再重试。',
      UNKNOWN_RESULT,
    )
    return read(about, write)
  }

  const maySendOther = () =>
    feedback.ask('刚才的操作仍没有查到，可能还在处理。现在提交不同的内容，两次可能都会生效。', {
      ...UNKNOWN_RESULT,
      yes: '仍要提交',
    })

  return { once, create, isResultUnknown }
}

const showFailure = (sentence: string, show: ShowMessage = feedback.showMessage) => show(sentence, 'error')

/**
 * Identifies a request by its `about` and its content. Each `unnamedSubject` is the same text here, `{}`. So without an
 * `about`, equal content is the same request, even if another dialog sends it.
 */
const requestId = (about: unknown, { request }: Pick<SentWrite, 'request'>) =>
  JSON.stringify([about, request])

/** If another dialog, which is closed now, has sent the same request without a response, this dialog continues it. */
function adoptFromClosedDialog(about: unknown, id: string): void {
  const same = [...unanswered].find(([subject, write]) => requestId(subject, write) === id)
  if (!same || unanswered.has(about)) return
  const [subject, write] = same
  unanswered.delete(subject)
  unanswered.set(about, write)
}

/** Undefined if the records can't be read or take too long. The new record is sent all the same. */
const inTime = <Row>(rows: Promise<Row[]>): Promise<Row[] | undefined> =>
  Promise.race([
    rows.catch((error) => {
      failureMessage(error, '') // Only to log it, if it is a fault of the client.
      return undefined
    }),
    new Promise<undefined>((resolve) => setTimeout(resolve, MAX_LIST_WAIT_MS)),
  ])

/** Asks the user whether the record without a response is among the similar ones. */
export const isTheNewOne = (count: number) =>
  feedback.ask(
    `服务没有答复，但查到 ${count} 条与刚才填写的内容相同的记录。如果是刚才提交的，就不要再提交一次。`,
    { ...UNKNOWN_RESULT, yes: '是刚才提交的' },
  )

/** The record that is in the list `now`, but wasn't `before`. */
function addedRow<Row>(now: Row[], before: Row[], idField: keyof Row): Row | undefined {
  const idsBefore = new Set(before.map((row) => row[idField]))
  return now.find((row) => !idsBefore.has(row[idField]))
}

/** Called when the record shows that a request without a response was done. Removes it from the remembered requests. */
async function finish(about: unknown, write: SentWrite, found: unknown): Promise<Done<unknown>> {
  const id = requestId(about, write)
  const reply = write.isIdempotent
    ? await withKey(id, write.request, write.send).catch(() => undefined)
    : undefined
  clearKeys(id)
  unanswered.delete(about)
  return found === true ? { reply } : { reply, found }
}
