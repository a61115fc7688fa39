import { reactive } from 'vue'
import type { PartnerQuery } from '@/core/records/agencies'
import type { Id } from '@/core/records/common'
import { filled } from '@/core/lib/query'
import { attempt, confirmed } from '@/core/ui/actions'
import { message } from '@/core/ui/message'
import { useLoad } from '@/core/use/load'
import { useOpened } from './opened'

export interface Partner {
  id: Id
  status: number
}

interface PartnerApi<T> {
  list: (query: PartnerQuery) => Promise<T[]>
  detail: (id: Id) => Promise<T>
  setStatus: (id: Id, status: number) => Promise<unknown>
  remove: (id: Id) => Promise<unknown>
}

/** What stands open over the list: a form, which makes a new partner without a record, or the details. */
type Opened<T> = { form: true; record?: T } | { form: false; record: T }

/** A list of partners with what can be done in it: agencies, outside channels. */
export function usePartners<T extends Partner>(api: PartnerApi<T>) {
  const filter = reactive<PartnerQuery>({ keyword: '' })
  const list = useLoad(() => api.list(filled(filter)), { initial: [] })
  const { reload } = list
  const { opened, open, close, dropLate } = useOpened<Opened<T>>()

  /** The list is read again after every end: without an answer, nobody knows what it should show. */
  async function change(send: () => Promise<unknown>, done: string, failed: string): Promise<void> {
    if (await attempt(send, failed)) message.success(done)
    void reload()
  }

  async function toggle({ id, status }: T): Promise<void> {
    const switched = status === 1 ? 0 : 1
    await change(() => api.setStatus(id, switched), switched ? '已启用' : '已停用', '操作失败')
  }

  async function remove({ id }: T, question: string): Promise<void> {
    dropLate()
    if (await confirmed(question, { title: '删除确认' }))
      await change(() => api.remove(id), '已删除', '删除失败')
  }

  return {
    filter,
    list,
    reload,
    opened,
    close,
    add: () => open(async () => ({ form: true })),
    edit: ({ id }: T) => open(async () => ({ form: true, record: await api.detail(id) })),
    view: ({ id }: T) => open(async () => ({ form: false, record: await api.detail(id) })),
    toggle,
    remove,
  }
}

export type Partners<T extends Partner> = ReturnType<typeof usePartners<T>>
