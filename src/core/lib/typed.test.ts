/*
 * Checks that typed digits become a padded time, and that impossible or doubled times become an
 * empty text.
 */
import { expect, test } from 'vitest'
import { plainTime } from './typed'

test.each([
  ['9', '09:00'],
  ['930', '09:30'],
  [' 1405 ', '14:05'],
  ['14：05', '14:05'],
  ['23:59', '23:59'],
  ['24:00', ''],
  ['12:60', ''],
  ['17:0020:00', ''],
  ['', ''],
])('plainTime reads %j as %j', (typed, time) => expect(plainTime(typed)).toBe(time))
