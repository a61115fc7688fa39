import { expect, test } from 'vitest'
import { pageRows } from './paging'

test.each([
  [
    [1, 2],
    [1, 2],
  ],
  [{ rows: [1], total: 3 }, [1]],
  [{ total: 0 }, []],
  [null, []],
])('the rows of %j', (reply, rows) => expect(pageRows<number>(reply)).toEqual(rows))
