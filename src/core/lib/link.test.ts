/*
 * Checks which link targets are accepted, and that picture addresses can't end their CSS string
 * early.
 */
import { expect, test } from 'vitest'
import { cssUrl, safeLink } from './link'

test.each([
  ['https://example.com/a?b=1', 'https://example.com/a?b=1'],
  ['/ec/h5/home?tab=1#top', '/ec/h5/home?tab=1#top'],
  [` ${location.origin}/ec/h5/home `, '/ec/h5/home'],
  // Browsers open another site for these, so they must not count as paths.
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
])('safeLink turns %j into %j', (target, opened) => expect(safeLink(target)).toBe(opened))

test.each([
  ['/uploads/a b.png', 'url("/uploads/a b.png")'],
  ['a"); color: red; b("\\\n', String.raw`url("a\"); color: red; b(\"\\")`],
  ['', 'none'],
])('cssUrl writes %j as %j', (address, value) => expect(cssUrl(address)).toBe(value))
