import { computed, reactive, watch, type ComputedRef, type Ref, type WritableComputedRef } from 'vue'
import { pageRows, type PageReply } from '@/core/lib/paging'
import type { EcPageQuery, PageQuery } from '@/core/records/common'
import { useLoad } from './load'
import type { LoadOptions } from './loadWith'

type LoadPage<Paging, Row> = (paging: Paging) => PageReply<Row> | Promise<PageReply<Row>>

export interface PagedListOptions extends LoadOptions {
  /** Rows a page at entry. */
  size?: number
}

export interface PagedList<Row> {
  rows: ComputedRef<Row[]>
  total: ComputedRef<number>
  /** Setting it loads that page. */
  page: WritableComputedRef<number>
  /** Setting it loads from page 1. */
  size: WritableComputedRef<number>
  busy: Ref<boolean>
  /** The sentence of the last failure, so that a failed load never looks like an empty list. */
  failure: Ref<string>
  /** Loads from page 1, for new filters. */
  search: () => Promise<void>
  /** Loads the same page again; one that has become empty gives way to the last filled one. */
  reload: () => Promise<void>
}

const readPage = <Row>(reply: PageReply<Row>): { rows: Row[]; total: number } => ({
  rows: pageRows(reply),
  total: Array.isArray(reply) ? reply.length : (reply?.total ?? 0),
})

/** The rows behind a table with a pager. `dialect: 'ec'` asks as the commerce services expect it. */
export function usePagedList<Row>(
  load: LoadPage<EcPageQuery, Row>,
  options: PagedListOptions & { dialect: 'ec' },
): PagedList<Row>
export function usePagedList<Row>(load: LoadPage<PageQuery, Row>, options?: PagedListOptions): PagedList<Row>
export function usePagedList<Row>(
  load: LoadPage<PageQuery & EcPageQuery, Row>,
  { size: firstSize = 20, dialect, ...options }: PagedListOptions & { dialect?: 'ec' } = {},
): PagedList<Row> {
  const place = reactive({ page: 1, size: firstSize })
  if (options.of) watch(options.of, () => (place.page = 1))

  const askForPage = async () => {
    const paging: Partial<PageQuery & EcPageQuery> =
      dialect === 'ec' ? { page: place.page, size: place.size } : { pageNo: place.page, pageSize: place.size }
    return readPage(await load(paging as PageQuery & EcPageQuery))
  }

  async function loadFilledPage(_: unknown, isNewest: () => boolean) {
    try {
      const found = await askForPage()
      const lastPage = Math.max(1, Math.ceil(found.total / place.size))
      if (found.rows.length > 0 || place.page <= lastPage || !isNewest()) return found
      place.page = lastPage
    } catch (error) {
      // A pager without a total returns to page 1 and would ask a second time.
      if (options.onFailure === 'clear' && isNewest()) place.page = 1
      throw error
    }
    return askForPage()
  }

  const { data, busy, failure, reload } = useLoad(loadFilledPage, {
    ...options,
    initial: { rows: [], total: 0 },
  })

  function open(page: number, size = place.size): Promise<void> {
    Object.assign(place, { page, size })
    return reload()
  }

  return {
    rows: computed(() => data.value.rows),
    total: computed(() => data.value.total),
    page: computed({
      get: () => place.page,
      set: (page) => void (page !== place.page && open(page)),
    }),
    size: computed({
      get: () => place.size,
      set: (size) => void (size !== place.size && open(1, size)),
    }),
    busy,
    failure,
    search: () => open(1),
    reload,
  }
}
