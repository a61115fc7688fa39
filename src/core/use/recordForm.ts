import { computed } from 'vue'
import type { Done } from '@/core/ui/FormDialog.vue'
import { message } from '@/core/ui/message'
import { useFreshForm } from './freshForm'
import { LOOK_AGAIN, useOnce } from './once'

interface Kept<Row, Form> {
  formOf: (row?: Row) => Form
  /** The records among which this one stands; `isSame` finds it there, `isLike` whatever a new one could be taken for. */
  rows: (form: Form) => Promise<Row[]>
  isSame: (row: Row) => boolean
  isLike: (row: Row, form: Form) => boolean
  send: (form: Form) => Promise<unknown>
  /** Reads the list behind again. */
  saved: () => void
  said: string
}

/** The form of a record, or of a new one: a colleague's change is shown first, and a lost answer makes no second one. */
export function useRecordForm<Row, Form extends object>(row: Row | undefined, kept: Kept<Row, Form>) {
  const { form, save: change } = useFreshForm<Row | undefined, Form>(row, {
    formOf: kept.formOf,
    read: async () => (await kept.rows(kept.formOf(row))).find(kept.isSame),
  })
  const { create, unsure } = useOnce()

  const add = (sent: Form) =>
    create({
      request: sent,
      send: () => kept.send(sent),
      alike: async () => (await kept.rows(sent)).filter((one) => kept.isLike(one, sent)),
      reload: kept.saved,
      failed: '保存失败',
    })

  async function save(): Promise<Done> {
    const done = await (row
      ? change(() => kept.send(form.value), '保存失败').finally(kept.saved)
      : add({ ...form.value }))
    if (done) message.success(kept.said)
    return done
  }

  return { form, save, action: computed(() => (unsure.value ? LOOK_AGAIN : '保存')) }
}
