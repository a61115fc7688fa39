import { describe, expect, it, vi } from 'vitest'
import { inScreen } from '#testing/inScreen'
import { ApiError } from '@/core/http'
import type { PageReply } from '@/core/lib/paging'
import type { PageQuery } from '@/core/records/common'
import { usePagedList } from './pagedList'

/** A service whose replies come when the test says so, in any order. */
function slowService() {
  const asked: (PageQuery & {
    reply: (page: PageReply<string>) => Promise<void>
    fail: (msg?: string) => Promise<void>
  })[] = []
  const load = (paging: PageQuery) =>
    new Promise<PageReply<string>>((resolve, reject) => {
      asked.push({
        ...paging,
        reply: (page) => (resolve(page), settled()),
        fail: (msg = '系统繁忙') => (reject(new ApiError({ code: 500, msg })), settled()),
      })
    })
  return { asked, load }
}

const settled = () => new Promise<void>((resolve) => setTimeout(resolve))
const messages = () => [...document.querySelectorAll('.el-message')].map((element) => element.textContent)

describe('a paged list', () => {
  it.each<[string, PageReply<string>, string[], number]>([
    ['rows', { rows: ['a'], total: 31 }, ['a'], 31],
    ['list', { list: ['a'], total: 31 }, ['a'], 31],
    ['items', { items: ['a'], total: 31 }, ['a'], 31],
    ['records', { records: ['a'], total: 31 }, ['a'], 31],
    ['rows without a total', { rows: ['a', 'b'] }, ['a', 'b'], 2],
    ['a bare list', ['a', 'b'], ['a', 'b'], 2],
    ['nothing', null, [], 0],
    ['something else', '维护中' as unknown as PageReply<string>, [], 0],
  ])('reads %s', async (_, reply, rows, total) => {
    const { used: list } = inScreen(() => usePagedList(() => reply))
    await settled()
    expect([list.rows.value, list.total.value]).toEqual([rows, total])
  })

  it('asks the commerce services in their words', async () => {
    const load = vi.fn((_: { page: number; size: number }) => [])
    inScreen(() => usePagedList(load, { dialect: 'ec', size: 12 }))
    await settled()
    expect(load).toHaveBeenCalledWith({ page: 1, size: 12 })
  })

  it('shows the newest reply, whichever comes last', async () => {
    const { asked, load } = slowService()
    const { used: list } = inScreen(() => usePagedList(load))
    void list.search()
    await asked[1]!.reply(['new'])
    expect([list.rows.value, list.busy.value]).toEqual([['new'], false])

    void list.search()
    await asked[0]!.reply(['old'])
    expect([list.rows.value, list.busy.value]).toEqual([['new'], true])
    void list.search()
    await asked[2]!.fail()
    expect([list.failure.value, messages()]).toEqual(['', []])
  })

  it('turns pages, and begins at page 1 for another size or a new search', async () => {
    const { asked, load } = slowService()
    const { used: list } = inScreen(() => usePagedList(load, { size: 10 }))
    list.page.value = 3
    list.page.value = 3
    list.size.value = 50
    list.page.value = 2
    void list.reload()
    void list.search()
    expect(asked.map(({ pageNo, pageSize }) => [pageNo, pageSize])).toEqual([
      [1, 10],
      [3, 10],
      [1, 50],
      [2, 50],
      [2, 50],
      [1, 50],
    ])
  })

  it.each([
    ['has, whatever size was asked for', { placedByReply: true }, 15],
    ['was asked for, whatever a reply calls its size', {}, 20],
  ])('turns the pages that the service %s', async (_, options, size) => {
    const { asked, load } = slowService()
    const { used: list } = inScreen(() => usePagedList(load, options))
    await asked[0]!.reply({ items: ['a'], total: 35, page: 1, size: 15 })
    list.page.value = 2
    expect([list.size.value, asked[1]!.pageNo, asked[1]!.pageSize]).toEqual([size, 2, size])
  })

  it('steps back when the last row of the last page was removed', async () => {
    const { asked, load } = slowService()
    const { used: list } = inScreen(() => usePagedList(load, { size: 10 }))
    list.page.value = 3
    await asked[1]!.reply({ rows: ['21'], total: 21 })

    void list.reload()
    await asked[2]!.reply({ rows: [], total: 20 })
    expect([list.page.value, list.rows.value, list.busy.value]).toEqual([2, ['21'], true])
    await asked[3]!.reply({ rows: ['11'], total: 20 })
    expect([asked[3]!.pageNo, list.rows.value, list.busy.value]).toEqual([2, ['11'], false])
  })

  it.each([
    { onFailure: 'keep', rows: ['a'], page: 1 },
    { onFailure: 'clear', rows: [], page: 2 },
  ] as const)('can $onFailure its rows when a load fails', async ({ onFailure, rows, page }) => {
    const { asked, load } = slowService()
    const { used: list } = inScreen(() => usePagedList(load, { onFailure }))
    await asked[0]!.reply({ rows: ['a'], total: 21 })
    list.page.value = 2
    await asked[1]!.fail(`服务繁忙：${onFailure}`)
    expect([list.rows.value, list.page.value, list.busy.value]).toEqual([rows, page, false])
    expect([list.failure.value, messages()]).toEqual([`服务繁忙：${onFailure}`, [`服务繁忙：${onFailure}`]])

    void list.reload()
    await asked[2]!.reply({ rows: ['b'], total: 21 })
    expect([list.rows.value, list.page.value, list.failure.value]).toEqual([['b'], page, ''])
    expect(asked[2]!.pageNo).toBe(page)
  })

  it('begins at page 1 when a search is tried again', async () => {
    const { asked, load } = slowService()
    const { used: list } = inScreen(() => usePagedList(load))
    list.page.value = 2
    await asked[1]!.reply({ rows: ['a'], total: 21 })
    void list.search()
    await asked[2]!.fail()
    expect(list.page.value).toBe(2)
    void list.reload()
    expect(asked[3]!.pageNo).toBe(1)
  })

  it('says nothing about a load that fails after the screen was left', async () => {
    const { asked, load } = slowService()
    const { used: list, leave } = inScreen(() => usePagedList(load))
    leave()
    await asked[0]!.fail()
    void list.reload()
    expect([messages(), asked.length]).toEqual([[], 1])
  })
})
