/*
 * Checks reading rows from different replies, and loading page by page until the total is reached
 * or a row is found.
 */
import { expect, test } from 'vitest'
import { loadAllRows, findRow, pageRows } from './paging'

test.each([
  [
    [1, 2],
    [1, 2],
  ],
  [{ rows: [1], total: 3 }, [1]],
  [{ total: 0 }, []],
  [null, []],
])('pageRows of %j are %j', (reply, rows) => expect(pageRows<number>(reply)).toEqual(rows))

test('loadAllRows loads all pages', async () => {
  const all = [1, 2, 3, 4, 5]
  // Pages count from 1 and hold two rows, so page 3 has only the 5.
  const page = async (number: number) => ({ list: all.slice(number * 2 - 2, number * 2), total: 5 })
  expect(await loadAllRows(page)).toEqual(all)
  expect(await loadAllRows(async () => all)).toEqual(all)
})

test('findRow loads pages until it finds the row', async () => {
  const loadedPages: number[] = []
  const page = async (number: number) => {
    loadedPages.push(number)
    return { list: [number * 10], total: 5 }
  }
  expect(await findRow(page, (row) => row === 20)).toBe(20)
  expect(loadedPages).toEqual([1, 2])
  // Five pages of one row reach the total of 5; the last row is 50, so 60 is never met.
  expect(await findRow(page, (row) => row === 60)).toBeUndefined()
})
