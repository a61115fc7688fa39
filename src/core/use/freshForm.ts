import { ref, type Ref } from 'vue'
import { changesIn } from '@/core/lib/formChanges'
import type { Done } from '@/core/ui/FormDialog.vue'
import { attempt, inform } from '@/core/use/actions'

interface FreshForm<Row, Form> {
  formOf: (row: Row) => Form
  /** The record as the service has it now. */
  read: () => Promise<Row | undefined>
  /** The row has just come: it is read again only before it is saved. */
  isFresh?: boolean
}

/** As the service keeps it: without the blanks around a text. */
const kept = (value: unknown) => JSON.stringify(typeof value === 'string' ? value.trim() : value)
const same = (one: unknown, other: unknown) => kept(one) === kept(other)

/**
 * The form of a record that colleagues edit as well. Its list may be hours old, and the service keeps all
 * that it is sent: so the record is read when the form opens, and again before it is saved. What somebody
 * else changed meanwhile is shown first, and the rest stays as it was typed:
 *
 *     const { form, save } = useFreshForm(tenant, { formOf, read: () => customerNow(tenant) })
 *
 *     const done = await save(() => cloudCenterApi.updateOnboard(id, requestOf(form.value)), '保存失败')
 *
 * Without a row the form is one for a new record, which nobody else can have changed.
 */
export function useFreshForm<Row, Form extends object>(
  row: Row,
  { formOf, read, isFresh }: FreshForm<Row, Form>,
) {
  type Change = { [Name in keyof Form]: [Name, Form[Name]] }[keyof Form]

  const form = ref(formOf(row)) as Ref<Form>
  /** What the form shows, apart from what was typed. */
  const known = formOf(row)
  /** What was last sent from here. It may be in the record although nobody answered. */
  let sent: Form | undefined

  /** What others changed. A record that is gone has none: the service says so when it is sent something for it. */
  async function changes(): Promise<Change[]> {
    const record = await read()
    if (!record) return []
    const now = formOf(record)
    for (const name in sent) if (same(now[name], sent[name])) known[name] = now[name]
    return Object.entries(changesIn(now, known)) as Change[]
  }

  function take([name, value]: Change): void {
    form.value[name] = known[name] = value
  }

  /** Nothing is replaced under the hands of somebody who types already: saving will tell. */
  async function freshen(): Promise<void> {
    for (const change of await changes()) if (same(form.value[change[0]], known[change[0]])) take(change)
  }
  const opened = row && !isFresh && freshen().catch(() => {})

  /** `attempt`, unless the record has changed since. */
  async function save(send: () => Promise<unknown>, failed: string): Promise<Done> {
    await opened
    const changed = await attempt(changes, failed)
    if (!changed) return
    const unseen = changed.reply.filter(([name, value]) => !same(value, form.value[name]))
    changed.reply.forEach(take)
    if (!unseen.length) {
      sent = JSON.parse(JSON.stringify(form.value)) as Form
      return attempt(send, failed)
    }
    await inform(
      '这条资料刚被别人修改，您的内容还没有保存。被修改的项目已换成最新内容，其余仍是您填写的，请核对后再保存。',
      { title: '资料有变动' },
    )
  }

  /** Whether closing the form would lose something. */
  const isTyped = () => Object.keys(changesIn(form.value, known)).length > 0

  return { form, save, freshen, isTyped }
}
