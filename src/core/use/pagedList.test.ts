/*
 * Checks `usePagedList`, mostly against a service whose promises the tests settle by hand, so that
 * replies can come late, out of order or as errors. Mounting a list already sends a request, so
 * `requests[0]` is that first load. A test then changes the list, looks at the paging that went
 * out, answers through `reply` or `fail`, and compares what the list shows.
 */
import { describe, expect, it, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { mountComposable } from '#testing/mountComposable'
import { ApiError } from '@/core/http'
import type { PageReply } from '@/core/lib/paging'
import type { PageQuery } from '@/core/records/common'
import { usePagedList } from './pagedList'

/** A service whose replies the test sends by itself, in any order. */
function slowService() {
  const requests: (PageQuery & {
    reply: (page: PageReply<string>) => Promise<void>
    fail: (msg?: string) => Promise<void>
  })[] = []
  const load = (paging: PageQuery) =>
    new Promise<PageReply<string>>((resolve, reject) => {
      // A promise runs this function at once, so the request is listed as soon as `load` is
      // called, and tests can read it without waiting.
      requests.push({
        ...paging,
        reply: (page) => {
          resolve(page)
          return settled()
        },
        fail: (msg = '系统繁忙') => {
          reject(new ApiError({ code: 500, msg }))
          return settled()
        },
      })
    })
  return { requests, load }
}

/**
 * A timer fires after the pending promise callbacks, so the list has taken in a reply before the
 * test looks at it.
 */
const settled = () => new Promise<void>((resolve) => setTimeout(resolve))
const messages = () => [...document.querySelectorAll('.el-message')].map((element) => element.textContent)

describe('a paged list', () => {
  // After the reply come the expected rows and total. Without a total the rows are counted, so two
  // rows make 2; null or plain text gives an empty list.
  it.each<[string, PageReply<string>, string[], number]>([
    ['rows', { rows: ['a'], total: 31 }, ['a'], 31],
    ['list', { list: ['a'], total: 31 }, ['a'], 31],
    ['items', { items: ['a'], total: 31 }, ['a'], 31],
    ['records', { records: ['a'], total: 31 }, ['a'], 31],
    ['rows without a total', { rows: ['a', 'b'] }, ['a', 'b'], 2],
    ['an array', ['a', 'b'], ['a', 'b'], 2],
    ['nothing', null, [], 0],
    ['a text', '维护中' as unknown as PageReply<string>, [], 0],
  ])('reads a reply with %s', async (_, reply, rows, total) => {
    const { used: list } = mountComposable(() => usePagedList(() => reply))
    await settled()
    expect([list.rows.value, list.total.value]).toEqual([rows, total])
  })

  it('requests pages with the field names of the commerce services', async () => {
    const load = vi.fn((_: { page: number; size: number }) => [])
    mountComposable(() => usePagedList(load, { dialect: 'ec', size: 12 }))
    await settled()
    expect(load).toHaveBeenCalledWith({ page: 1, size: 12 })
  })

  it('shows the reply to the newest request, also when an older one comes later', async () => {
    const { requests, load } = slowService()
    const { used: list } = mountComposable(() => usePagedList(load))
    void list.search()
    await requests[1]!.reply(['new'])
    expect([list.rows.value, list.busy.value]).toEqual([['new'], false])

    void list.search()
    // Request 0, from mounting, is outdated: its rows are dropped, and `busy` stays true because
    // request 2 is still open.
    await requests[0]!.reply(['old'])
    expect([list.rows.value, list.busy.value]).toEqual([['new'], true])
    void list.search()
    // A newer search has replaced this request, so its failure must leave neither a text nor a
    // message.
    await requests[2]!.fail()
    expect([list.failure.value, messages()]).toEqual(['', []])
  })

  it('loads another page, and page 1 after a new page size or a search', async () => {
    const { requests, load } = slowService()
    const { used: list } = mountComposable(() => usePagedList(load, { size: 10 }))
    list.page.value = 3
    list.page.value = 3
    list.size.value = 50
    list.page.value = 2
    void list.reload()
    void list.search()
    // Seven triggers, mounting included, make six requests, as setting page 3 twice loads it once.
    // The new size goes to page 1 in a single request, and `reload` repeats page 2 where `search`
    // returns to 1.
    expect(requests.map(({ pageNo, pageSize }) => [pageNo, pageSize])).toEqual([
      [1, 10],
      [3, 10],
      [1, 50],
      [2, 50],
      [2, 50],
      [1, 50],
    ])
  })

  it('stays at its page number after a new page size with `keepsPage`', () => {
    const { requests, load } = slowService()
    const { used: list } = mountComposable(() => usePagedList(load, { keepsPage: true }))
    list.page.value = 3
    list.size.value = 50
    expect([requests[2]!.pageNo, requests[2]!.pageSize]).toEqual([3, 50])
  })

  it('loads page 1 when `params` returns something else', async () => {
    const { requests, load } = slowService()
    const memberId = ref(1)
    const { used: list } = mountComposable(() => usePagedList(load, { params: () => memberId.value }))
    list.page.value = 3
    memberId.value = 2
    await nextTick()
    expect(requests[2]!.pageNo).toBe(1)
  })

  // No size is given, so 20 is requested, but the reply says 15. Page 2 then begins at row 16 with
  // the option, and at row 21 without it.
  it.each([
    ['the size in the reply with `pageFromReply`', { pageFromReply: true }, 15],
    ['the requested size without it', {}, 20],
  ])('goes on with %s', async (_, options, size) => {
    const { requests, load } = slowService()
    const { used: list } = mountComposable(() => usePagedList(load, options))
    await requests[0]!.reply({ items: ['a'], total: 35, page: 1, size: 15 })
    list.page.value = 2
    expect([list.size.value, requests[1]!.pageNo, requests[1]!.pageSize]).toEqual([size, 2, size])
  })

  it('goes to the page before when the last page has become empty', async () => {
    const { requests, load } = slowService()
    const { used: list } = mountComposable(() => usePagedList(load, { size: 10 }))
    list.page.value = 3
    await requests[1]!.reply({ rows: ['21'], total: 21 })

    void list.reload()
    await requests[2]!.reply({ rows: [], total: 20 })
    // With 20 rows left at 10 a page, page 3 is gone, so the list requests page 2 by itself. Until
    // that reply comes, the old row stays instead of an empty list.
    expect([list.page.value, list.rows.value, list.busy.value]).toEqual([2, ['21'], true])
    await requests[3]!.reply({ rows: ['11'], total: 20 })
    expect([requests[3]!.pageNo, list.rows.value, list.busy.value]).toEqual([2, ['11'], false])
  })

  // With `keep` the page number goes back to 1, to fit the rows still shown; with `clear` it stays
  // 2 and the list is empty. `reload` then asks for the page number shown.
  it.each([
    { onFailure: 'keep', rows: ['a'], page: 1 },
    { onFailure: 'clear', rows: [], page: 2 },
  ] as const)('can $onFailure its rows after a failed load', async ({ onFailure, rows, page }) => {
    const { requests, load } = slowService()
    const { used: list } = mountComposable(() => usePagedList(load, { onFailure }))
    await requests[0]!.reply({ rows: ['a'], total: 21 })
    list.page.value = 2
    await requests[1]!.fail(`服务繁忙：${onFailure}`)
    expect([list.rows.value, list.page.value, list.busy.value]).toEqual([rows, page, false])
    expect([list.failure.value, messages()]).toEqual([`服务繁忙：${onFailure}`, [`服务繁忙：${onFailure}`]])

    void list.reload()
    await requests[2]!.reply({ rows: ['b'], total: 21 })
    expect([list.rows.value, list.page.value, list.failure.value]).toEqual([['b'], page, ''])
    expect(requests[2]!.pageNo).toBe(page)
  })

  it('loads page 1 when a failed search is repeated', async () => {
    const { requests, load } = slowService()
    const { used: list } = mountComposable(() => usePagedList(load))
    list.page.value = 2
    await requests[1]!.reply({ rows: ['a'], total: 21 })
    void list.search()
    await requests[2]!.fail()
    expect(list.page.value).toBe(2)
    // The page number is still 2, but the failed search was for page 1, so repeating it must not
    // load page 2.
    void list.reload()
    expect(requests[3]!.pageNo).toBe(1)
  })

  it('shows no message for a load that fails after the screen was left', async () => {
    const { requests, load } = slowService()
    const { used: list, leave } = mountComposable(() => usePagedList(load))
    leave()
    await requests[0]!.fail()
    // After leaving, `reload` sends nothing, so the count stays at the one request from mounting.
    void list.reload()
    expect([messages(), requests.length]).toEqual([[], 1])
  })
})
