/*
 * Checks that `firstPicturesOf` skips unusable entries, stops after three pictures, and returns an
 * empty list for unreadable input.
 */
import { expect, it } from 'vitest'
import { firstPicturesOf } from './pictures'

it.each([
  ['["/1.jpg","","/2.jpg","/3.jpg","/4.jpg"]', ['/1.jpg', '/2.jpg', '/3.jpg']],
  [['/1.jpg'], ['/1.jpg']],
  ['["javascript:alert(1)", 7]', []],
  ['{"url":"/1.jpg"}', []],
  ['not json', []],
  [null, []],
])('firstPicturesOf %j is %j', (imagesJson, pictures) =>
  expect(firstPicturesOf({ imagesJson })).toEqual(pictures),
)
