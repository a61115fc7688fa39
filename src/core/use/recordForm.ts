/*
 * The form of a record that colleagues may edit at the same time, or of a new record.
 *
 *     const { original } = defineProps<{ original?: VisitorTheme }>()
 *
 *     const { form, save, action } = useRecordForm(original, {
 *       formOf: (theme) => ({ name: theme?.name ?? '', primaryColor: theme?.primaryColor ?? '#2E8B6F' }),
 *       read: async () => (await api.themes()).find(({ id }) => id === original?.id),
 *       findSimilar: async ({ name }) => (await api.themes()).filter((theme) => theme.name === name.trim()),
 *       send: (form) => (original ? api.updateTheme(original.id, form) : api.createTheme(form)),
 *       reload: () => emit('reload'),
 *       successMessage: original ? '主题已更新' : '主题已创建',
 *     })
 *
 *     <FormDialog :action="action" :submit="save" :model="form" …>
 *
 * With an `original`, the form edits it. The list that it comes from may be hours old, and the service overwrites
 * every field that it is sent. So the record is read when the form opens, and again before it is saved. If a colleague
 * has changed it meanwhile, the form shows the colleague's values in those fields, keeps the user's input in all
 * others, and saves only at the next click. After a save without a response, the record is read to see whether it was
 * saved.
 *
 * Without an `original`, the form creates a record. That goes through `create` of `useOnce`, so that a lost response
 * doesn't lead to a second one.
 *
 * It neither shows nor validates the fields: `FormDialog` and its rules do that.
 */
import { computed, ref, type Ref } from 'vue'
import { isRefusal } from '@/core/http'
import { changesIn, losesLongText } from '@/core/lib/formChanges'
import { attempt, failureMessage } from './failure'
import { CHECK_RESULT, useOnce, type Done } from './once'
import { showSuccess, feedback, type SuccessMessage } from './feedback'

interface RecordFormOptions<Row, Form, Reply, Like> {
  /** Turns a record into the fields of the form. */
  formOf: (row: Row) => Form
  /** Reads the record as the service has it now. */
  read?: () => Promise<Row | null | undefined>
  /** Reads the records that look like a new one; see `create` of `useOnce`. */
  findSimilar?: (form: Form) => Promise<Like[]>
  idField?: keyof Like
  send: (form: Form) => Promise<Reply>
  /** Loads the screen's list again, also after a failure: without a response, the record may be saved. */
  reload?: () => void
  /** The message after success. */
  successMessage?: SuccessMessage<Reply>
  failed?: string
  /** The text of the button that saves. */
  action?: string
  /** The record has just been loaded, and need not be read when the form opens. */
  isFresh?: boolean
  /** For values that change by themselves, such as free parking spaces: the user's input wins over a newer value. */
  inputWins?: boolean
}

/** A value as the service stores it: texts are trimmed, and an emptied number is the same as none. */
const stored = (value: unknown) => JSON.stringify(typeof value === 'string' ? value.trim() : (value ?? ''))
const isSame = (a: unknown, b: unknown) => stored(a) === stored(b)

/**
 * A value without the formatting that a service may change: the zeros of "70000.00", the colons of a MAC address, line
 * breaks in JSON.
 */
const unformatted = (value: unknown) =>
  stored(value || '')
    .replace(/\\+[nrt]|(\.\d*[1-9])0+\b|\.0+\b|[^\p{L}\p{N}.]/gu, '$1')
    .toUpperCase()

const copyOf = <Value>(value: Value): Value => value && JSON.parse(JSON.stringify(value))

/** Tells the user that a colleague has changed the record. Shows the long texts that were replaced, to be copied. */
export const informOfChange = (replacedTexts: string[] = []) =>
  feedback.showNotice(
    [
      '这条资料刚被别人修改，您的内容还没有保存。被修改的项目已换成最新内容，其余仍是您填写的，请核对后再保存。',
      ...replacedTexts.map((text) => `您原来写的（可复制）：\n${text}`),
    ].join('\n\n'),
    { title: '资料有变动' },
  )

/** Returns the fields as `form`, and `save` for the button; the head of this file explains them. */
export function useRecordForm<Row, Form extends object, Reply, Like>(
  original: Row,
  {
    formOf,
    read,
    findSimilar,
    idField,
    send,
    reload,
    successMessage,
    failed = '保存失败',
    action = '保存',
    isFresh,
    inputWins,
  }: RecordFormOptions<Row, Form, Reply, Like>,
) {
  type Change = { [Name in keyof Form]: [Name, Form[Name]] }[keyof Form]

  const form = ref(formOf(original)) as Ref<Form>
  /** The record's values as they were last copied into the form, without the user's input. */
  const recordValues = formOf(original)
  /** The values that were last sent. If there was no response, they may have been saved or not. */
  let sentValues: Form | undefined
  /** Values were sent without a response, and a later read of the record has shown that they were saved. */
  let isSentSaved = false
  const { create, isResultUnknown } = useOnce()

  /** Returns the fields that colleagues have changed. None for a deleted record: the service will refuse to save it. */
  async function readChanges(): Promise<Change[]> {
    const record = await read?.()
    if (!record) return []
    const now = formOf(record)
    for (const name in sentValues) {
      if (!hasSentValue(name, now)) continue
      isSentSaved ||= !isSame(recordValues[name], now[name])
      recordValues[name] = now[name]
    }
    const changes = Object.entries(changesIn(now, recordValues)) as Change[]
    return inputWins ? changes.filter(isUntouched) : changes
  }

  /** Whether a field of the record `now` has the value that this form has sent. */
  function hasSentValue(name: keyof Form, now: Form): boolean {
    const current = now[name]
    const sent = sentValues![name]
    const before = recordValues[name]
    if (isSame(current, sent)) return true
    // The service may change the formatting, so only the rest is compared. But if the user has changed only the
    // formatting, such as a full stop, it counts.
    const isOnlyFormatting = !isSame(sent, before) && unformatted(sent) === unformatted(before)
    return !isOnlyFormatting && unformatted(current) === unformatted(sent)
  }

  const isUntouched = ([name]: Change) => isSame(form.value[name], recordValues[name])

  function copyIntoForm([name, value]: Change): void {
    recordValues[name] = copyOf(value) // A copy: the form edits lists in place.
    form.value[name] = value
  }

  /** Loads the latest values into all fields that the user hasn't edited. `save` reports changes in the others. */
  async function reloadUnedited(): Promise<void> {
    for (const change of await readChanges()) {
      if (isUntouched(change)) copyIntoForm(change)
    }
  }

  const firstRead =
    original &&
    !isFresh &&
    reloadUnedited().catch((error) => {
      failureMessage(error, failed) // Only to log it, if it is a fault of the client.
    })

  async function saveChanges(): Promise<Done<Reply, Like>> {
    await firstRead
    const reading = await attempt(readChanges, failed)
    if (!reading) return undefined
    const changes = reading.reply
    /** Changes by colleagues that the form doesn't show yet. */
    const unseenChanges = changes.filter(([name, value]) => !isSame(value, form.value[name]))
    const editedValues = changesIn(form.value, recordValues)
    const replacedTexts = unseenChanges
      .map(([name]): unknown => editedValues[name])
      .filter((text) => typeof text === 'string')
      .filter((text) => losesLongText(text, ''))
    changes.forEach(copyIntoForm)
    if (unseenChanges.length) {
      await informOfChange(replacedTexts)
      return undefined
    }
    sentValues = copyOf(form.value)
    const done = await attempt(sendChanges, failed)
    if (!done) return undefined
    Object.assign(recordValues, sentValues)
    isSentSaved = false
    showSuccess(successMessage, done.reply)
    return done
  }

  /** Sends the form. Resolves without a reply if the response was lost, but the record shows that it was saved. */
  async function sendChanges(): Promise<Reply | undefined> {
    try {
      return await send(form.value)
    } catch (error) {
      if (isRefusal(error)) {
        sentValues = undefined // They were not saved.
      } else if (await isSaved().catch(() => false)) {
        return undefined
      }
      throw error
    }
  }

  /** Reads the record after a lost response, and returns whether it contains the sent values. */
  async function isSaved(): Promise<boolean> {
    const record = await read?.()
    if (!record) return false
    const now = formOf(record)
    // The fields of both: a choice that was cleared is missing in `sentValues`.
    const names = Object.keys({ ...recordValues, ...sentValues }) as (keyof Form)[]
    // A blank at the end of a text is no edit: the record has the same text anyway, which would look like a saved edit.
    const edited = names.filter((name) => !isSame(sentValues![name], recordValues[name]))
    if (!edited.length) return isSentSaved
    // Some services never return certain fields. These look unchanged, while at least one other field is saved.
    const missing = edited.filter((name) => !hasSentValue(name, now))
    return missing.length < edited.length && missing.every((name) => isSame(now[name], recordValues[name]))
  }

  function saveNew(): Promise<Done<Reply, Like>> {
    const values = copyOf(form.value)
    return create({
      // `successMessage` distinguishes forms with the same fields for different records. Requests without a response are
      // remembered, so they must not contain a password.
      request: { successMessage, ...values, password: undefined },
      send: () => send(values),
      findSimilar: () => findSimilar!(values),
      idField,
      reload: () => reload?.(),
      successMessage,
      failed,
    })
  }

  return {
    form,
    reloadUnedited,
    save: (): Promise<Done<Reply, Like>> => (original ? saveChanges().finally(reload) : saveNew()),
    /** The text of the button that saves. */
    action: computed(() => (isResultUnknown.value ? CHECK_RESULT : action)),
    /** Whether closing the form would lose any input. */
    isTyped: () => Object.keys(changesIn(form.value, recordValues)).length > 0,
    /** Whether it would lose so much that the user should be asked: 20 characters or more. */
    isWritten: () => losesLongText(form.value, recordValues),
  }
}
