import { expect, test } from 'vitest'
import { everyRow, findRow, pageRows } from './paging'

test.each([
  [
    [1, 2],
    [1, 2],
  ],
  [{ rows: [1], total: 3 }, [1]],
  [{ total: 0 }, []],
  [null, []],
])('the rows of %j', (reply, rows) => expect(pageRows<number>(reply)).toEqual(rows))

test('every row is read over as many pages as there are', async () => {
  const all = [1, 2, 3, 4, 5]
  const page = async (number: number) => ({ list: all.slice(number * 2 - 2, number * 2), total: 5 })
  expect(await everyRow(page)).toEqual(all)
  expect(await everyRow(async () => all)).toEqual(all)
})

test('a row is looked for until it is found', async () => {
  const asked: number[] = []
  const page = async (number: number) => {
    asked.push(number)
    return { list: [number * 10], total: 5 }
  }
  expect(await findRow(page, (row) => row === 20)).toBe(20)
  expect(asked).toEqual([1, 2])
  expect(await findRow(page, (row) => row === 60)).toBeUndefined()
})
