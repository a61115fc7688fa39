/*
 * Renders a rota grid as a complete HTML page for the preview and the printer. `sheetPage`
 * combines the styles from `styleOf` with one section per sheet, and `cellOf` fills the day cells.
 * `fillSheets` works on measured heights and knows nothing of the markup: a caller can render
 * everything on one sheet, measure the rows, distribute them and render again with the result.
 * Values reach the page through the `html` tag, which escapes typed text, so new fields should go
 * through it too.
 */
import { css, html, printedPage, type Markup } from '@/core/lib/markup'
import { fromTable } from '@/core/records/common'
import type { RotaEntry, ShiftPreset } from '@/core/records/rota'
import type { RotaGrid } from './rotaGrid'

export const PAPERS = { 'a4-landscape': 'A4 横向', 'a4-portrait': 'A4 纵向' } as const
export const TEXT_SIZES = { sm: '小字号', md: '标准', lg: '大字号' } as const

/**
 * `showScope` affects the cells, while paper and text size affect nothing but the styles.
 */
export interface SheetLook {
  paper: keyof typeof PAPERS
  textSize: keyof typeof TEXT_SIZES
  showScope: boolean
}

/**
 * Printed as given: `madeAt` must already be formatted as text.
 */
export interface SheetFacts {
  tenantName: string
  madeAt: string
  madeBy: string
}

const PAGE_SIZES = { 'a4-landscape': 'A4 landscape', 'a4-portrait': 'A4 portrait' }
const PAPER_HEIGHTS = { 'a4-landscape': '210mm', 'a4-portrait': '297mm' }
/** With more days than this, the columns are narrow. */
const MAX_WIDE_DAYS = 16
/**
 * Sizes in the cells are relative to this one. At 11.5px, the hours get 0.85em, about 9.8px. In a
 * month they get 0.72em instead, about 8.3px.
 */
const TABLE_TEXT = { sm: '10px', md: '11.5px', lg: '13px' }

/**
 * The order here is also the order of the legend. Keys are the stored shift names, so a renamed
 * preset loses its colour unless it is renamed here as well.
 */
const SHIFT_COLOURS: Record<ShiftPreset, string> = {
  白班: '#16a34a',
  中班: '#f59e0b',
  晚班: '#2563eb',
  上午班: '#0d9488',
  下午班: '#dc2626',
  整日班: '#7c3aed',
}

const styleOf = ({ paper, textSize }: SheetLook) => css`
  @page {
    size: ${PAGE_SIZES[paper]};
    margin: 10mm;
  }
  * {
    box-sizing: border-box;
  }
  html {
    print-color-adjust: exact;
    -webkit-print-color-adjust: exact;
  }
  body {
    margin: 0;
    overflow: hidden;
    color: #111827;
    background: #fff;
    font-family: 'PingFang SC', 'Microsoft YaHei', 'Noto Sans SC', 'Noto Sans CJK SC', sans-serif;
    line-height: 1.2;
  }
  section + section {
    break-before: page;
  }
  @media screen {
    section {
      height: ${PAPER_HEIGHTS[paper]};
      padding: 10mm;
    }
    section + section {
      border-top: 1px dashed #9ca3af;
    }
  }
  h1 {
    margin: 0;
    font-size: 16px;
    font-weight: 700;
    text-align: center;
  }
  .range,
  .legend {
    display: flex;
    flex-wrap: wrap;
    justify-content: center;
    gap: 2px 16px;
    margin: 4px 0 6px;
    font-size: 10.5px;
  }
  table {
    width: 100%;
    table-layout: fixed;
    border-collapse: collapse;
    font-size: ${TABLE_TEXT[textSize]};
    text-align: center;
  }
  th,
  td {
    padding: 1px 2px;
    border: 1px solid #9ca3af;
    overflow-wrap: anywhere;
  }
  thead th {
    padding: 3px 2px;
    background: #f3f4f6;
  }
  th small {
    display: block;
    color: #6b7280;
    font-size: 0.85em;
    font-weight: 400;
  }
  .name {
    width: 80px;
    font-weight: 700;
  }
  .number {
    width: 100px;
  }
  /* Low lines, so that fifteen people fit on a sheet. */
  td span {
    display: block;
    line-height: 1.1;
  }
  .shift {
    padding: 1px;
    border-radius: 3px;
    font-weight: 700;
  }
  .shift.coloured {
    color: #fff;
  }
  .time {
    font-size: 0.85em;
    overflow-wrap: normal;
  }
  /* Smaller text, because the columns of a month are very narrow. */
  .month :is(.time, thead th) {
    font-size: 0.72em;
  }
  .scope {
    color: #4b5563;
    font-size: 0.8em;
    word-break: keep-all;
  }
  .off {
    color: #9ca3af;
  }
  .legend i {
    display: inline-block;
    width: 10px;
    height: 10px;
    margin-right: 4px;
    border-radius: 2px;
    vertical-align: -1px;
  }
  footer {
    display: flex;
    justify-content: space-between;
    font-size: 10px;
  }
`

/**
 * Test cases compare the text of these cells, including the `~` that stays when an entry has no
 * hours. A missing start or end prints as nothing.
 */
function cellOf(entry: RotaEntry | undefined, showScope: boolean): Markup {
  // The grid has undefined for a day without an entry. The cell must still be printed, or the
  // following days would move one column to the left.
  if (!entry) return html`<td class="off">休</td>`
  // Shift names aren't limited to the presets. One without a colour here gets neither the class
  // with white text nor a background, so it stays readable on white paper.
  const colour = fromTable(SHIFT_COLOURS, entry.shiftName)
  // A custom scope without names gets a general text, so that it isn't mistaken for 全类型.
  const scope = entry.ticketScope === 'ALL' ? '全类型' : entry.ticketTypeNames || '指定票型'
  return html`<td>
    <span class="shift ${colour && 'coloured'}" style="${colour && `background: ${colour}`}"
      >${entry.shiftName}</span
    >
    <span class="time">${entry.workStartTime}~<wbr />${entry.workEndTime}</span>
    ${showScope && html`<span class="scope">${scope}</span>`}
  </td>`
}

/**
 * The schedule as a complete HTML page, for both preview and printing. Each of the `sheets` has a part of the
 * people and all headings, so that it can be read separately.
 */
export function sheetPage(
  { days, people }: RotaGrid,
  facts: SheetFacts,
  look: SheetLook,
  sheets: RotaGrid['people'][] = [people],
): Markup {
  const title = `${facts.tenantName} · 售票班组排班表`
  // Works for any part of the people, because the entries of a person are already in the order of
  // the day columns.
  const rowOf = ({ staffName, staffNo, entries }: RotaGrid['people'][number]) =>
    html`<tr>
      <th class="name">${staffName}</th>
      <td class="number">${staffNo}</td>
      ${entries.map((entry) => cellOf(entry, look.showScope))}
    </tr>`

  // Title, range and head count come from the whole grid, and the rows from the sheet. Without
  // `sheets`, there is one section with everybody.
  return printedPage(
    title,
    styleOf(look),
    html`${sheets.map(
      (rows, index) =>
        html`<section>
          <h1>${title}</h1>
          <p class="range">
            <span>${days[0]?.date} 至 ${days.at(-1)?.date}</span><span>共 ${people.length} 人</span
            ><span>制表时间：${facts.madeAt}</span>
          </p>
          <table class="${days.length > MAX_WIDE_DAYS && 'month'}">
            <thead>
              <tr>
                <th class="name">姓名</th>
                <th class="number">工号</th>
                ${days.map(({ label, weekday }) => html`<th>${label}<small>${weekday}</small></th>`)}
              </tr>
            </thead>
            <tbody>
              ${rows.map(rowOf)}
            </tbody>
          </table>
          <p class="legend">
            ${Object.entries(SHIFT_COLOURS).map(
              ([shiftName, colour]) => html`<span><i style="background: ${colour}"></i>${shiftName}</span>`,
            )}<span class="off"><i style="background: #e5e7eb"></i>休息</span>
          </p>
          <footer>
            <span>制表人：${facts.madeBy}</span><span>审核人：____________</span
            ><span>第 ${index + 1} 页</span>
          </footer>
        </section>`,
    )}`,
  )
}

/** Distributes rows over sheets. A row that is higher than a sheet gets a sheet of its own. */
export function fillSheets<Row>(rows: Row[], heights: number[], sheetHeight: number): Row[][] {
  // Starts with one empty sheet, so that an empty schedule still prints a page with its headings.
  const sheets: Row[][] = [[]]
  let freeHeight = sheetHeight
  rows.forEach((row, index) => {
    // A row without a measured height counts as 0 and stays on the current sheet.
    const height = heights[index] ?? 0
    // The check for length keeps a row that is too high from leaving an empty sheet before it.
    // With heights 120 and 10 on a sheet of 100, the first row stays on sheet one, and the free
    // height becomes -20. So the second row starts sheet two.
    if (height > freeHeight && sheets.at(-1)!.length) {
      sheets.push([])
      freeHeight = sheetHeight
    }
    // Subtracted after the possible change of sheet, so that the row counts against the sheet it
    // is put on.
    freeHeight -= height
    sheets.at(-1)!.push(row)
  })
  return sheets
}
