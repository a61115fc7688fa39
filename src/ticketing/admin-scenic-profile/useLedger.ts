import type { Ref } from 'vue'
import { scenicProfileApi } from '@/core/api/scenic'
import type { ScenicProfileRecord } from '@/core/records/scenic'
import { attempt } from '@/core/ui/actions'
import { useOnce } from '@/core/use/once'
import { holdPressed } from '@/core/use/press'

type Ledgers = Required<Pick<ScenicProfileRecord, 'gates' | 'spots' | 'staffs'>>

/** Adds to a ledger of an area and removes from it. `key` is the field with a record's id. */
export function useLedger<Name extends keyof Ledgers>(
  ledger: Name,
  key: keyof Ledgers[Name][number],
  rows: Ref<Ledgers[Name][number][]>,
  scenicId: number,
) {
  type Row = Ledgers[Name][number]
  const { create, unsure } = useOnce()

  /** Shows the ledger as it stands. */
  async function reload(): Promise<Row[]> {
    const kept: Row[] = (await scenicProfileApi.detail(scenicId))[ledger] ?? []
    rows.value = kept
    return kept
  }

  async function add(request: { name: string }, send: () => Promise<Row>): Promise<boolean> {
    const alike = async () => (await reload()).filter(({ name }) => name === request.name)
    // `alike` has shown the ledger already.
    const done = await create({ request, send, alike, reload: () => {}, failed: '保存失败' })
    if (done?.reply) rows.value = withSaved(rows.value, done.reply)
    return !!done && !done.isOther
  }

  /** In its old place, or at the end when it is new. */
  function withSaved(list: Row[], saved: Row): Row[] {
    const isKnown = list.some((one) => one[key] === saved[key])
    return isKnown ? list.map((one) => (one[key] === saved[key] ? saved : one)) : [...list, saved]
  }

  async function remove(row: Row, send: () => Promise<void>): Promise<boolean> {
    const done = await holdPressed(() => attempt(send, '删除失败'), { isDone: Boolean, movesOthers: true })
    if (done) rows.value = rows.value.filter((one) => one[key] !== row[key])
    else await reload().catch(() => {}) // The failure has been told.
    return !!done
  }

  return { add, remove, unsure }
}
