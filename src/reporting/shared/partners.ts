import { reactive } from 'vue'
import type { PartnerQuery } from '@/core/records/agencies'
import type { Id } from '@/core/records/common'
import { withoutEmptyFields } from '@/core/lib/query'
import { attempt, confirmed } from '@/core/ui/actions'
import { message } from '@/core/ui/message'
import { useLoad } from '@/core/use/load'
import { useOpenedDetails } from './openedDetails'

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

/** The open form or details. The form of a new partner has no record. */
type Opened<T> = { form: true; record?: T } | { form: false; record: T }

/** List of partners with its actions. Partners are travel agencies and sales channels. */
export function usePartners<T extends Partner>(api: PartnerApi<T>) {
  const filter = reactive<PartnerQuery>({ keyword: '' })
  const list = useLoad(() => api.list(withoutEmptyFields(filter)), { initial: [] })
  const { reload } = list
  const { opened, open, close, cancelOpening } = useOpenedDetails<Opened<T>>()

  /** Reloads the list also after a failure: if only the response was lost, the change is saved. */
  async function change(send: () => Promise<unknown>, done: string, failed: string): Promise<void> {
    if (await attempt(send, failed)) message.success(done)
    void reload()
  }

  async function toggle({ id, status }: T): Promise<void> {
    const newStatus = status === 1 ? 0 : 1
    await change(() => api.setStatus(id, newStatus), newStatus ? '已启用' : '已停用', '操作失败')
  }

  async function remove({ id }: T, question: string): Promise<void> {
    cancelOpening()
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
