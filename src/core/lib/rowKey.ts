import { toRaw } from 'vue'

const keys = new WeakMap<object, number>()
let last = 0

/**
 * The `:key` of something typed in that has no id yet. By its position, the next line would inherit the
 * fields and buttons of one that was removed, and a second press would remove that as well.
 */
export function rowKey(row: object): number {
  const own = toRaw(row)
  const key = keys.get(own) ?? ++last
  keys.set(own, key)
  return key
}
