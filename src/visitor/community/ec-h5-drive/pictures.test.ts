import { expect, it } from 'vitest'
import { picturesOf } from './pictures'

it.each([
  ['["/1.jpg","","/2.jpg","/3.jpg","/4.jpg"]', ['/1.jpg', '/2.jpg', '/3.jpg']],
  [['/1.jpg'], ['/1.jpg']],
  ['["javascript:alert(1)", 7]', []],
  ['{"url":"/1.jpg"}', []],
  ['not json', []],
  [null, []],
])('finds in %j the pictures %j', (imagesJson, pictures) =>
  expect(picturesOf({ imagesJson })).toEqual(pictures),
)
