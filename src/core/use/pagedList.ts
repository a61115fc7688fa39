/*
 * The rows of a list that the service sends page by page, for a table with a pager.
 *
 *     const list = usePagedList((paging) => orderApi.page({ ...paging, ...filter }), { failed: '加载订单失败' })
 *
 *     <el-button @click="list.search">查询</el-button>
 *     <ListTable :list="list" empty="暂无订单">…</ListTable>
 *
 * It keeps the page number and size, and loads whenever one of them is set. The filter belongs to the screen: call
 * `search` after a change, which starts at page 1, or `reload`, which stays on the same page. Only the newest request
 * counts, as in `useLoad`.
 *
 * For a list that the service sends as a whole, use `useLoad` and `UnpagedTable`.
 */
import { computed, reactive, watch, type ComputedRef, type Ref, type WritableComputedRef } from 'vue'
import { pageRows, type PageReply } from '@/core/lib/paging'
import type { EcPageQuery, PageQuery } from '@/core/records/common'
import { useLoad } from './load'
import type { LoadOptions } from './load'

type LoadPage<Paging, Row> = (paging: Paging) => PageReply<Row> | Promise<PageReply<Row>>

export interface PagedListOptions extends LoadOptions {
  /** Rows per page when the screen opens. */
  size?: number
  /** After a change of the page size, stays at the same page number instead of going to page 1. */
  keepsPage?: boolean
  /** For a service that may send another page or size than requested. Its reply says which. */
  pageFromReply?: boolean
}

export interface PagedList<Row> {
  rows: ComputedRef<Row[]>
  total: ComputedRef<number>
  /** Setting it loads that page. After a failure it returns to the page whose rows are still shown. */
  page: WritableComputedRef<number>
  /** Setting it loads page 1, or the same page with `keepsPage`. */
  size: WritableComputedRef<number>
  busy: Ref<boolean>
  /** The text of the last failure, so that a failed load never looks like an empty list. */
  failure: Ref<string>
  /** Loads page 1. */
  search: () => Promise<void>
  /**
   * Loads the same page again, or the last page with rows if that one has become empty. On many screens "查询" calls
   * this on purpose, not `search`: there a new filter keeps the page number.
   */
  reload: () => Promise<void>
}

interface Position {
  page: number
  size: number
}

interface Page<Row> {
  rows: Row[]
  total: number
  position?: Position
}

/** With `dialect: 'ec'` the request has the field names of the commerce services. */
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
    pageFromReply,
    onFailure,
    ...options
  }: PagedListOptions & { dialect?: 'ec' } = {},
): PagedList<Row> {
  const requested = reactive<Position>({ page: 1, size: firstSize })
  if (options.params) {
    watch(options.params, () => {
      requested.page = 1
    })
  }

  async function loadPage(): Promise<Page<Row>> {
    const position = { ...requested }
    const paging: Partial<PageQuery & EcPageQuery> =
      dialect === 'ec' ? position : { pageNo: position.page, pageSize: position.size }
    const reply = await load(paging as PageQuery & EcPageQuery)
    const rows = pageRows(reply)
    const { total = rows.length, page, size } = Array.isArray(reply) ? {} : (reply ?? {})
    if (pageFromReply) {
      position.page = page || position.page
      position.size = size || position.size
    }
    return { rows, total, position }
  }

  /** Loads the requested page, or the last one with rows if the list has become shorter. */
  async function loadFilledPage(_: unknown, isNewest: () => boolean): Promise<Page<Row>> {
    try {
      const loaded = await loadPage()
      if (!isNewest()) return loaded
      Object.assign(requested, loaded.position)
      const lastPage = Math.max(1, Math.ceil(loaded.total / requested.size))
      if (loaded.rows.length > 0 || requested.page <= lastPage) return loaded
      requested.page = lastPage
    } catch (error) {
      const staysOnOldPage = isNewest() && isPageTurn && !clearsRows
      if (staysOnOldPage) Object.assign(requested, data.value.position)
      throw error
    }
    return loadPage()
  }

  const { data, busy, failure, reload } = useLoad(loadFilledPage, {
    ...options,
    initial: { rows: [], total: 0 },
  })
  const hasFailed = computed(() => !!failure.value && !busy.value)
  /** Not passed on to `useLoad`, which would also clear the total: the pager would go to page 1, and load again. */
  const clearsRows = onFailure === 'clear'
  /** What the pager shows: after a failure, the page whose rows are still there. */
  const shown = computed(() => (hasFailed.value && !clearsRows && data.value.position) || requested)
  /** Whether the last load only changed the page or its size, not the filter. */
  let isPageTurn = false

  function open(position: Partial<Position>, turnsPage = false): Promise<void> {
    isPageTurn = turnsPage
    Object.assign(requested, shown.value, position)
    return reload()
  }

  return {
    rows: computed(() => (hasFailed.value && clearsRows ? [] : data.value.rows)),
    total: computed(() => data.value.total),
    page: computed({
      get: () => shown.value.page,
      set: (page) => {
        if (page !== shown.value.page) void open({ page }, true)
      },
    }),
    size: computed({
      get: () => shown.value.size,
      set: (size) => {
        if (size !== shown.value.size) void open(keepsPage ? { size } : { size, page: 1 }, true)
      },
    }),
    busy,
    failure,
    search: () => open({ page: 1 }),
    reload,
  }
}
