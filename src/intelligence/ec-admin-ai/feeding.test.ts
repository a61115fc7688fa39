/*
 * Checks that titleOf drops only the last extension, even if nothing remains.
 */
import { expect, it } from 'vitest'
import { titleOf } from './feeding'

it.each([
  ['票价.2027.md', '票价.2027'],
  ['README', 'README'],
  ['.txt', ''],
])('titleOf gives the file %s the title "%s"', (name, title) => {
  expect(titleOf(new File([], name))).toBe(title)
})
