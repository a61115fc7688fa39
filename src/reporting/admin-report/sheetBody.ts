import { html } from '@/core/lib/markup'
import type { ReportColumn } from '@/core/records/reportColumns'
import { TOTAL } from './reportCells'

const DATE = /^\d{4}-\d\d-\d\d/

/** Allows a line break between date and time, but not within them. */
const unbroken = (text: string) =>
  DATE.test(text) ? text.split(' ').map((part) => html`<span class="date">${part}</span> `) : text

/** The text of a cell, with its column. */
export type CellText = [ReportColumn, string]

const cells = (texts: CellText[]) =>
  texts.map(([{ align }, text]) => html`<td class="${align}">${unbroken(text)}</td>`)

export const table = (columns: ReportColumn[], rows: CellText[][], sums: CellText[]) => html`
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

const lines = (texts: CellText[]) =>
  texts.map(
    ([{ label }, text]) =>
      html`<div>
        <dt>${label}</dt>
        <dd>${unbroken(text)}</dd>
      </div>`,
  )

/** Shows each row as a block with a line per column. The totals are the last block. */
export const blocks = (rows: CellText[][], sums: CellText[]) => html`
  ${rows.map((row) => html`<dl>${lines(row)}</dl>`)}
  <dl class="sums">
    <div><dt>${TOTAL}</dt></div>
    ${lines(sums.filter(([, text]) => text && text !== TOTAL))}
  </dl>
`
