import { expect, test } from 'vitest'
import { cssUrl, safeLink } from './link'

test.each([
  ['https://example.com/a?b=1', 'https://example.com/a?b=1'],
  ['/ec/h5/home?tab=1#top', '/ec/h5/home?tab=1#top'],
  [` ${location.origin}/ec/h5/home `, '/ec/h5/home'],
  // Browsers read these as addresses of another host, so they must not pass for own paths.
  ['//example.com/a', undefined],
  ['/\\example.com/a', undefined],
  ['/a/..//example.com/a', undefined],
  ['javascript:alert(1)', undefined],
  [' java\nscript:alert(1)', undefined],
  ['data:text/html,<script>', undefined],
  ['weixin://pay', undefined],
  ['https://', undefined],
  ['', undefined],
  [null, undefined],
])('the target %j opens %j', (target, opened) => expect(safeLink(target)).toBe(opened))

test.each([
  ['/uploads/a b.png', 'url("/uploads/a b.png")'],
  ['a"); color: red; b("\\\n', String.raw`url("a\"); color: red; b(\"\\")`],
  ['', 'none'],
])('the picture %j as a style value', (address, value) => expect(cssUrl(address)).toBe(value))
