import { css, html, printedPage, type Markup } from '@/core/lib/markup'
import type { ReportColumn } from '@/core/records/reportColumns'
import type { ReportRow } from '@/core/records/reports'
import { printFooterCell, reportCell, sumOf } from './reportCells'

export const PAPERS = {
  'a4-landscape': 'A4 横向',
  'a4-portrait': 'A4 纵向',
  '80mm': '80mm 小票',
  '58mm': '58mm 小票',
} as const

export const FONT_SIZES = { sm: '小', md: '中', lg: '大' } as const

export interface SheetLook {
  paper: keyof typeof PAPERS
  fontSize: keyof typeof FONT_SIZES
}

/** What a report prints. */
export interface SheetContent {
  title: string
  range: string
  columns: ReportColumn[]
  rows: readonly ReportRow[]
  /** The rows are a page of a longer list. */
  paged?: boolean
  shareField: string
}

export interface SheetFacts {
  scenic: string
  madeAt: string
  madeBy: string
}

/** On a receipt words and amounts may break anywhere: off the paper they would be lost. */
const PAGES = {
  'a4-landscape': {
    size: 'A4 landscape',
    margin: '12mm',
    preview: '24px',
    figures: 'nowrap',
    words: 'break-word',
  },
  'a4-portrait': {
    size: 'A4 portrait',
    margin: '12mm',
    preview: '24px',
    figures: 'nowrap',
    words: 'break-word',
  },
  '80mm': { size: 'auto', margin: '4mm', preview: '8px', figures: 'normal', words: 'anywhere' },
  '58mm': { size: 'auto', margin: '4mm', preview: '6px', figures: 'normal', words: 'anywhere' },
}
const TABLE_TEXT = { sm: '11px', md: '12px', lg: '14px' }

export const reportPrintStyle = ({ paper, fontSize }: SheetLook): Markup => css`
  @page {
    size: ${PAGES[paper].size};
    margin: ${PAGES[paper].margin};
  }
  body {
    margin: 0;
    padding: 0;
    color: #1f2937;
    background: #fff;
    font-family: 'PingFang SC', 'Microsoft YaHei', 'Noto Sans SC', 'Noto Sans CJK SC', sans-serif;
    print-color-adjust: exact;
    -webkit-print-color-adjust: exact;
  }
  @media screen {
    body {
      padding: ${PAGES[paper].preview};
    }
  }
  header {
    margin-bottom: 10px;
    text-align: center;
  }
  h1 {
    margin: 0;
    font-size: 16px;
    font-weight: 700;
    letter-spacing: 1px;
  }
  .facts {
    display: flex;
    flex-wrap: wrap;
    justify-content: center;
    gap: 0 12px;
    margin-top: 4px;
    color: #6b7280;
    font-size: 11px;
  }
  table {
    width: 100%;
    border-collapse: collapse;
    font-size: ${TABLE_TEXT[fontSize]};
    font-variant-numeric: tabular-nums;
  }
  th,
  td {
    padding: 5px 6px;
    border: 1px solid #9ca3af;
    overflow-wrap: ${PAGES[paper].words};
    text-align: left;
  }
  tr {
    break-inside: avoid;
  }
  th {
    background: #f0f2f4;
    font-weight: 600;
  }
  /* Otherwise every printed page would end with the sums. */
  tfoot {
    display: table-row-group;
  }
  tfoot td {
    background: #f8f9fa;
    font-weight: 600;
  }
  .right {
    text-align: right;
  }
  td.right {
    white-space: ${PAGES[paper].figures};
  }
  footer {
    display: flex;
    justify-content: space-between;
    margin-top: 8px;
    color: #6b7280;
    font-size: 10px;
  }
`

/** The report as a page of its own: what the preview shows is what the printer gets. */
export function reportSheet(
  { title, range, columns, rows, paged, shareField }: SheetContent,
  { scenic, madeAt, madeBy }: SheetFacts,
  look: SheetLook,
): Markup {
  const base = { field: shareField, total: sumOf(rows, shareField) }
  const cells = (textOf: (column: ReportColumn, index: number) => string) =>
    columns.map((column, index) => html`<td class="${column.align}">${textOf(column, index)}</td>`)

  return printedPage(
    title,
    reportPrintStyle(look),
    html`<header>
        <h1>${title}</h1>
        <div class="facts">
          <span>景区：${scenic}</span><span>统计区间：${range}</span><span>生成时间：${madeAt}</span>
        </div>
      </header>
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
                ${cells((column) => reportCell(row, column, base))}
              </tr>`,
          )}
        </tbody>
        <tfoot>
          <tr>
            ${cells((column, index) => printFooterCell(column, index, rows, paged))}
          </tr>
        </tfoot>
      </table>
      <footer><span>制表人：${madeBy}</span><span>第 1 页 / 共 1 页</span></footer>`,
  )
}
