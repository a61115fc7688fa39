import { toRaw } from 'vue'

const keys = new WeakMap<object, number>()
let lastKey = 0

/**
 * A stable `:key` for a row that has no id yet. If its index were the key, Vue would reuse the fields and buttons of a
 * removed row for the next one, and a double click would remove both.
 */
export function rowKey(row: object): number {
  const rawRow = toRaw(row)
  const key = keys.get(rawRow) ?? ++lastKey
  keys.set(rawRow, key)
  return key
}
