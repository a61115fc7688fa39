import { computed, reactive, watch, type ComputedRef, type Ref, type WritableComputedRef } from 'vue'
import { pageRows, type PageReply } from '@/core/lib/paging'
import type { EcPageQuery, PageQuery } from '@/core/records/common'
import { useLoad } from './load'
import type { LoadOptions } from './load'

type LoadPage<Paging, Row> = (paging: Paging) => PageReply<Row> | Promise<PageReply<Row>>

export interface PagedListOptions extends LoadOptions {
  /** Rows a page at entry. */
  size?: number
  /** Another size shows the page of the same number, not the first one. */
  keepsPage?: boolean
  /** The service may give another page or size than it was asked for, and its reply says which. */
  placedByReply?: boolean
}

export interface PagedList<Row> {
  rows: ComputedRef<Row[]>
  total: ComputedRef<number>
  /** Setting it loads that page. One that can't be loaded leaves the former, whose rows are still there. */
  page: WritableComputedRef<number>
  /** Setting it loads from page 1, unless `keepsPage` is set. */
  size: WritableComputedRef<number>
  busy: Ref<boolean>
  /** The sentence of the last failure, so that a failed load never looks like an empty list. */
  failure: Ref<string>
  /** Loads from page 1, for new filters. */
  search: () => Promise<void>
  /** Loads the same page again; one that has become empty gives way to the last filled one. */
  reload: () => Promise<void>
}

interface Place {
  page: number
  size: number
}

interface Page<Row> {
  rows: Row[]
  total: number
  /** Where the rows were found. */
  place?: Place
}

/** The rows behind a table with a pager. `dialect: 'ec'` asks as the commerce services expect it. */
export function usePagedList<Row>(
  load: LoadPage<EcPageQuery, Row>,
  options: PagedListOptions & { dialect: 'ec' },
): PagedList<Row>
export function usePagedList<Row>(load: LoadPage<PageQuery, Row>, options?: PagedListOptions): PagedList<Row>
export function usePagedList<Row>(
  load: LoadPage<PageQuery & EcPageQuery, Row>,
  {
    size: firstSize = 20,
    dialect,
    keepsPage,
    placedByReply,
    onFailure,
    ...options
  }: PagedListOptions & { dialect?: 'ec' } = {},
): PagedList<Row> {
  /** What was asked for last. */
  const asked = reactive<Place>({ page: 1, size: firstSize })
  if (options.of) watch(options.of, () => (asked.page = 1))

  const askForPage = async (): Promise<Page<Row>> => {
    const place = { ...asked }
    const paging: Partial<PageQuery & EcPageQuery> =
      dialect === 'ec' ? place : { pageNo: place.page, pageSize: place.size }
    const reply = await load(paging as PageQuery & EcPageQuery)
    const rows = pageRows(reply)
    const { total = rows.length, page, size } = Array.isArray(reply) ? {} : (reply ?? {})
    if (placedByReply) Object.assign(place, page && { page }, size && { size })
    return { rows, total, place }
  }

  async function loadFilledPage(_: unknown, isNewest: () => boolean): Promise<Page<Row>> {
    try {
      const found = await askForPage()
      if (!isNewest()) return found
      Object.assign(asked, found.place)
      const lastPage = Math.max(1, Math.ceil(found.total / asked.size))
      if (found.rows.length > 0 || asked.page <= lastPage) return found
      asked.page = lastPage
    } catch (error) {
      if (isNewest() && turned && !clears) Object.assign(asked, data.value.place)
      throw error
    }
    return askForPage()
  }

  const { data, busy, failure, reload } = useLoad(loadFilledPage, {
    ...options,
    initial: { rows: [], total: 0 },
  })
  const hasFailed = computed(() => !!failure.value && !busy.value)
  /** The rows alone: a pager without a total would return to page 1, and ask a second time. */
  const clears = onFailure === 'clear'
  const marked = computed(() => (hasFailed.value && !clears && data.value.place) || asked)
  /** Whether the same rows were asked for, only further on or more at once. */
  let turned = false

  function open(place: Partial<Place>, isTurn = false): Promise<void> {
    turned = isTurn
    Object.assign(asked, marked.value, place)
    return reload()
  }

  return {
    rows: computed(() => (hasFailed.value && clears ? [] : data.value.rows)),
    total: computed(() => data.value.total),
    page: computed({
      get: () => marked.value.page,
      set: (page) => void (page !== marked.value.page && open({ page }, true)),
    }),
    size: computed({
      get: () => marked.value.size,
      set: (size) =>
        void (size !== marked.value.size && open({ size, ...(!keepsPage && { page: 1 }) }, true)),
    }),
    busy,
    failure,
    search: () => open({ page: 1 }),
    reload,
  }
}
