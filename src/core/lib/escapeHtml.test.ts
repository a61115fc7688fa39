/*
 * Checks that the five special characters become references, and that null becomes empty but 0
 * stays.
 */
import { expect, test } from 'vitest'
import { escapeHtml } from './escapeHtml'

test.each([
  [`<img src="x" onerror='a&b'>`, '&lt;img src=&quot;x&quot; onerror=&#39;a&amp;b&#39;&gt;'],
  [null, ''],
  [0, '0'],
])('%j inside markup', (text, escaped) => expect(escapeHtml(text)).toBe(escaped))
