/*
 * Checks that inserted values are escaped once: nested `html` results stay as they are, also in a
 * list.
 */
import { expect, test } from 'vitest'
import { html } from './markup'

test.each([
  [`<img src="x" onerror='a&b'>`, '&lt;img src=&quot;x&quot; onerror=&#39;a&amp;b&#39;&gt;'],
  [null, ''],
  [false, ''],
  [0, '0'],
  [['<', html`<b>${'<'}</b>`], '&lt;<b>&lt;</b>'],
])('html inserts %j safely', (value, text) => expect(String(html`<p>${value}</p>`)).toBe(`<p>${text}</p>`))
