import { computed, ref, type Ref } from 'vue'
import { isRefusal } from '@/core/http'
import { changesIn, isMuchTyped } from '@/core/lib/formChanges'
import { attempt, failureSentence } from './failure'
import { LOOK_AGAIN, useOnce, type Done } from './once'
import { tellDone, voice, type Said } from './voice'

interface Kept<Row, Form, Reply, Like> {
  formOf: (row: Row) => Form
  /** The record as the service has it now. */
  read?: () => Promise<Row | null | undefined>
  /** The records that a new one could be taken for: `create` of `useOnce` says how they are used. */
  alike?: (form: Form) => Promise<Like[]>
  idField?: keyof Like
  send: (form: Form) => Promise<Reply>
  /** Reads the list behind again, after every end: without an answer, nobody knows what it should show. */
  reload?: () => void
  said?: Said<Reply>
  failed?: string
  /** The words of the button that saves. */
  action?: string
  /** The record has just come: it is read again only before it is saved. */
  isFresh?: boolean
  /** For figures that change by themselves: what is typed holds, whatever the record says by then. */
  typedHolds?: boolean
}

/** As the service keeps it: without the blanks around a text, and a number that was emptied as none. */
const kept = (value: unknown) => JSON.stringify(typeof value === 'string' ? value.trim() : (value ?? ''))
const same = (one: unknown, other: unknown) => kept(one) === kept(other)
/** Without what is written in another way: "70000.00", the colons of a MAC, JSON on one line, no credit. */
const bare = (value: unknown) =>
  kept(value || '')
    .replace(/\\+[nrt]|(\.\d*[1-9])0+\b|\.0+\b|[^\p{L}\p{N}.]/gu, '$1')
    .toUpperCase()
const copyOf = <Value>(value: Value): Value => value && JSON.parse(JSON.stringify(value))

/** For a form that knows by itself what others changed in it. Long texts that gave way can still be copied. */
export const informOfChange = (replaced: string[] = []) =>
  voice.inform(
    [
      '这条资料刚被别人修改，您的内容还没有保存。被修改的项目已换成最新内容，其余仍是您填写的，请核对后再保存。',
      ...replaced.map((text) => `您原来写的（可复制）：\n${text}`),
    ].join('\n\n'),
    { title: '资料有变动' },
  )

/**
 * The form of a record that colleagues edit as well, or of a new one.
 *
 *     const { original } = defineProps<{ original?: VisitorTheme }>()
 *
 *     const { form, save, action } = useRecordForm(original, {
 *       formOf: (one) => ({ name: one?.name ?? '' }),
 *       read: async () => (await api.themes()).find(({ id }) => id === original?.id),
 *       alike: async ({ name }) => (await api.themes()).filter((one) => one.name === name.trim()),
 *       send: (form) => (original ? api.updateTheme(original.id, form) : api.createTheme(form)),
 *       reload: () => emit('reload'),
 *       said: original ? '主题已更新' : '主题已创建',
 *     })
 *
 *     <FormDialog :action="action" :submit="save" :model="form" …>
 *
 * Its list may be hours old, and the service keeps all that it is sent: so a record is read when the form
 * opens, and again before it is saved. What somebody else changed meanwhile is shown first, and the rest
 * stays as it was typed. A new record isn't made twice after a lost answer.
 */
export function useRecordForm<Row, Form extends object, Reply, Like>(
  original: Row,
  {
    formOf,
    read,
    alike,
    idField,
    send,
    reload,
    said,
    failed = '保存失败',
    action = '保存',
    isFresh,
    typedHolds,
  }: Kept<Row, Form, Reply, Like>,
) {
  type Change = { [Name in keyof Form]: [Name, Form[Name]] }[keyof Form]

  const form = ref(formOf(original)) as Ref<Form>
  /** What the form shows, apart from what was typed. */
  const known = formOf(original)
  /** What was last sent from here. It may be in the record although nobody answered. */
  let sent: Form | undefined
  /** By now the record says that it is in. */
  let isIn = false
  const { create, unsure } = useOnce()

  /** What others changed. A record that is gone has none: the service says so when it is sent something for it. */
  async function changes(): Promise<Change[]> {
    const record = await read?.()
    if (!record) return []
    const now = formOf(record)
    for (const name in sent) {
      if (!isOwn(name, now)) continue
      isIn ||= !same(known[name], now[name])
      known[name] = now[name]
    }
    const changed = Object.entries(changesIn(now, known)) as Change[]
    return typedHolds ? changed.filter(isUntyped) : changed
  }

  /** Whether a field of the record holds what was sent from here. */
  function isOwn(name: keyof Form, now: Form): boolean {
    const [its, own, old] = [now[name], sent![name], known[name]]
    // Where only such signs were changed, they tell whether it is in.
    return same(its, own) || (bare(its) === bare(own) && (same(own, old) || bare(own) !== bare(old)))
  }

  const isUntyped = ([name]: Change) => same(form.value[name], known[name])

  function take([name, value]: Change): void {
    known[name] = copyOf(value) // A list is edited in its place.
    form.value[name] = value
  }

  /** Nothing is replaced under the hands of somebody who types already: saving will tell. */
  async function freshen(): Promise<void> {
    for (const change of await changes()) if (isUntyped(change)) take(change)
  }
  const opened = original && !isFresh && freshen().catch((error) => void failureSentence(error, failed))

  /** Sent unless the record has changed since. */
  async function change(): Promise<Done<Reply, Like>> {
    await opened
    const changed = await attempt(changes, failed)
    if (!changed) return
    const unseen = changed.reply.filter(([name, value]) => !same(value, form.value[name]))
    const typed = changesIn(form.value, known)
    const replaced = unseen
      .map(([name]): unknown => typed[name])
      .filter((text) => typeof text === 'string')
      .filter((text) => isMuchTyped(text, ''))
    changed.reply.forEach(take)
    if (!unseen.length) {
      sent = copyOf(form.value)
      const done = await attempt(put, failed)
      if (!done) return
      Object.assign(known, sent)
      isIn = false
      tellDone(said, done.reply)
      return done
    }
    await informOfChange(replaced)
  }

  /** Where the answer got lost, the record may say that it is done. */
  async function put(): Promise<Reply | undefined> {
    try {
      return await send(form.value)
    } catch (error) {
      if (isRefusal(error))
        sent = undefined // None of it is in the record.
      else if (await isKept().catch(() => false)) return undefined
      throw error
    }
  }

  /** A field that still is as before is one that the service never gives back, if the others are in. */
  async function isKept(): Promise<boolean> {
    const record = await read?.()
    if (!record) return false
    const now = formOf(record)
    // A choice that was taken back isn't in `sent`.
    const names = Object.keys({ ...known, ...sent }) as (keyof Form)[]
    // Not a blank behind a text: the record has that before it is sent, and it would stand for all the others.
    const typed = names.filter((name) => !same(sent![name], known[name]))
    const missing = typed.filter((name) => !isOwn(name, now))
    if (!typed.length) return isIn
    return missing.length < typed.length && missing.every((name) => same(now[name], known[name]))
  }

  function add(): Promise<Done<Reply, Like>> {
    const made = copyOf(form.value)
    return create({
      // Forms of two kinds may hold the same, and a password is nothing to remember.
      request: { said, ...made, password: undefined },
      send: () => send(made),
      alike: () => alike!(made),
      idField,
      reload: () => reload?.(),
      said,
      failed,
    })
  }

  return {
    ...{ form, freshen },
    save: (): Promise<Done<Reply, Like>> => (original ? change().finally(reload) : add()),
    /** What the button that saves says now. */
    action: computed(() => (unsure.value ? LOOK_AGAIN : action)),
    /** Whether closing the form would lose something. */
    isTyped: () => Object.keys(changesIn(form.value, known)).length > 0,
    /** Whether it would lose more than a few words. */
    isWritten: () => isMuchTyped(form.value, known),
  }
}
