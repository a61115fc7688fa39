import { html } from '@/core/lib/markup'
import type { ReportColumn } from '@/core/records/reportColumns'
import { TOTAL } from './reportCells'

const DATE = /^\d{4}-\d\d-\d\d/

/** A date with its time may take two lines, but each of them stays whole. */
const unbroken = (text: string) =>
  DATE.test(text) ? text.split(' ').map((part) => html`<span class="date">${part}</span> `) : text

/** The cells of a row, each with its column. */
export type Texts = Array<[ReportColumn, string]>

const cells = (texts: Texts) =>
  texts.map(([{ align }, text]) => html`<td class="${align}">${unbroken(text)}</td>`)

export const table = (columns: ReportColumn[], rows: Texts[], sums: Texts) => html`
  <table>
    <thead>
      <tr>
        ${columns.map(({ align, label }) => html`<th class="${align}">${label}</th>`)}
      </tr>
    </thead>
    <tbody>
      ${rows.map(
        (row) =>
          html`<tr>
            ${cells(row)}
          </tr>`,
      )}
    </tbody>
    <tfoot>
      <tr>
        ${cells(sums)}
      </tr>
    </tfoot>
  </table>
`

const lines = (texts: Texts) =>
  texts.map(
    ([{ label }, text]) =>
      html`<div>
        <dt>${label}</dt>
        <dd>${unbroken(text)}</dd>
      </div>`,
  )

/** Each row as a block with a line for each column; the sums are the last one. */
export const blocks = (rows: Texts[], sums: Texts) => html`
  ${rows.map((row) => html`<dl>${lines(row)}</dl>`)}
  <dl class="sums">
    <div><dt>${TOTAL}</dt></div>
    ${lines(sums.filter(([, text]) => text && text !== TOTAL))}
  </dl>
`
