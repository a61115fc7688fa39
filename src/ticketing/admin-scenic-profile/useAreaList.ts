import type { Ref } from 'vue'
import { scenicProfileApi } from '@/core/api/scenic'
import type { ScenicProfileRecord } from '@/core/records/scenic'
import { attempt } from '@/core/ui/actions'
import { useOnce } from '@/core/use/once'
import { withClickLock } from '@/core/use/clickGuard'

type AreaLists = Required<Pick<ScenicProfileRecord, 'gates' | 'spots' | 'staffs'>>

/** Adds and deletes entries in one of the lists of a scenic area: its gates, spots or staff. */
export function useAreaList<Name extends keyof AreaLists>(
  listName: Name,
  idField: keyof AreaLists[Name][number],
  rows: Ref<AreaLists[Name][number][]>,
  scenicId: number,
) {
  type Row = AreaLists[Name][number]
  const { create, isResultUnknown } = useOnce()

  /** Reloads the list and shows it. */
  async function reload(): Promise<Row[]> {
    const savedRows: Row[] = (await scenicProfileApi.detail(scenicId))[listName] ?? []
    rows.value = savedRows
    return savedRows
  }

  async function add(request: { name: string }, send: () => Promise<Row>): Promise<boolean> {
    const findSimilar = async () => (await reload()).filter(({ name }) => name === request.name)
    // `reload` does nothing here, because `findSimilar` has already reloaded the list.
    const done = await create({ request, send, findSimilar, reload: () => {}, failed: '保存失败' })
    if (done?.reply) rows.value = withSaved(rows.value, done.reply)
    return !!done && !done.isEarlierRequest
  }

  /** Replaces an existing entry, or appends a new one. */
  function withSaved(list: Row[], saved: Row): Row[] {
    const isSaved = (row: Row) => row[idField] === saved[idField]
    return list.some(isSaved) ? list.map((row) => (isSaved(row) ? saved : row)) : [...list, saved]
  }

  async function remove(row: Row, send: () => Promise<void>): Promise<boolean> {
    const done = await withClickLock(() => attempt(send, '删除失败'), { isDone: Boolean, removesRow: true })
    if (done) rows.value = rows.value.filter((other) => other[idField] !== row[idField])
    else await reload().catch(() => {}) // The error message is already shown.
    return !!done
  }

  return { add, remove, isResultUnknown }
}
