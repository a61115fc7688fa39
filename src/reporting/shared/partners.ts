import { reactive } from 'vue'
import type { PartnerQuery } from '@/core/records/agencies'
import type { Id } from '@/core/records/common'
import { filled } from '@/core/lib/query'
import { message } from '@/core/ui/message'
import { attempt, confirmed } from '@/core/use/actions'
import { useLoad } from '@/core/use/load'

interface Partner {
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
  const { data: rows, busy, failure, reload } = useLoad(() => api.list(filled(filter)), { initial: [] })

  // Forms and details come one way, so that a late reply never takes the place of what was opened since.
  let next: () => Promise<Opened<T>>
  const { data: opened, reload: openNext } = useLoad<Opened<T> | undefined>(() => next(), {
    immediate: false,
    failed: '加载详情失败',
  })
  function open(wanted: typeof next): void {
    next = wanted
    void openNext()
  }

  async function toggle({ id, status }: T): Promise<void> {
    const next = status === 1 ? 0 : 1
    if (!(await attempt(() => api.setStatus(id, next), '操作失败'))) return
    message.success(next ? '已启用' : '已停用')
    void reload()
  }

  async function remove({ id }: T, question: string): Promise<void> {
    if (!(await confirmed(question, { title: '删除确认' }))) return
    if (!(await attempt(() => api.remove(id), '删除失败'))) return
    message.success('已删除')
    void reload()
  }

  return {
    filter,
    rows,
    busy,
    failure,
    reload,
    opened,
    close: () => (opened.value = undefined),
    add: () => open(async () => ({ form: true })),
    edit: ({ id }: T) => open(async () => ({ form: true, record: await api.detail(id) })),
    view: ({ id }: T) => open(async () => ({ form: false, record: await api.detail(id) })),
    toggle,
    remove,
  }
}
