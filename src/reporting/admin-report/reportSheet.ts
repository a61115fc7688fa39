/*
 * Turns a report into a complete HTML page with a header, the rows, their totals and a footer.
 * `reportSheet` first converts the cells and totals to text with the functions of `reportCells`,
 * then lays the same texts out as a table, or as blocks on receipt rolls. The paper decides the
 * layout, margins and column widths, and the font size affects only the body. Nothing is loaded
 * here: the caller supplies rows, facts and options.
 */
import { css, html, printedPage, type Markup } from '@/core/lib/markup'
import type { ReportColumn } from '@/core/records/reportColumns'
import type { ReportPeriod, ReportRow } from '@/core/records/reports'
import { printFooterCell, reportCell, sumOf } from './reportCells'
import { blocks, table, type CellText } from './sheetBody'

/**
 * Each key needs an entry in `PAGES`, where the style looks up its size and margins. A roll too
 * narrow for a table must also be listed in `RECEIPT_PAPERS`.
 */
export const PAPERS = {
  'a4-landscape': 'A4 横向',
  'a4-portrait': 'A4 纵向',
  '80mm': '80mm 小票',
  '58mm': '58mm 小票',
} as const

/**
 * The keys must match those of `BODY_TEXT`.
 */
export const FONT_SIZES = { sm: '小', md: '中', lg: '大' } as const

export interface PrintOptions {
  paper: keyof typeof PAPERS
  fontSize: keyof typeof FONT_SIZES
}

/** Content of a printed report. */
export interface SheetContent {
  /**
   * Also the start of the file name when the analysis is exported as CSV.
   */
  title: string
  /** Period of the rows. */
  period: ReportPeriod
  /**
   * The order matters: the first column gives its total cell to the label 合计, so a sum there would
   * not be printed.
   */
  columns: ReportColumn[]
  rows: readonly ReportRow[]
  /** Whether the rows are only one page of a longer list. */
  paged?: boolean
  /**
   * Key of the field whose sum counts as 100% in percent columns.
   */
  shareField: string
}

export interface SheetFacts {
  scenic: string
  /**
   * Printed as it is, so it must already be formatted for reading.
   */
  createdAt: string
  createdBy: string
}

/** Sixteen columns of at least 3em fit on a landscape sheet, but not in portrait. */
const PAGES = {
  'a4-landscape': { size: 'A4 landscape', margin: '12mm', previewPadding: '24px', minColumnWidth: '3em' },
  'a4-portrait': { size: 'A4 portrait', margin: '12mm', previewPadding: '24px', minColumnWidth: '0' },
  '80mm': { size: 'auto', margin: '4mm', previewPadding: '8px', minColumnWidth: '0' },
  '58mm': { size: 'auto', margin: '4mm', previewPadding: '6px', minColumnWidth: '0' },
}
/** Receipt rolls, which are too narrow for a table. */
const RECEIPT_PAPERS: Array<PrintOptions['paper']> = ['80mm', '58mm']
/**
 * Applies to `main` only. The title, facts and footer keep their fixed sizes.
 */
const BODY_TEXT = { sm: '11px', md: '12px', lg: '14px' }

export const reportPrintStyle = ({ paper, fontSize }: PrintOptions): Markup => css`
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
      padding: ${PAGES[paper].previewPadding};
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
  main {
    font-size: ${BODY_TEXT[fontSize]};
    font-variant-numeric: tabular-nums;
  }
  table {
    width: 100%;
    border-collapse: collapse;
  }
  th,
  td {
    min-width: ${PAGES[paper].minColumnWidth};
    padding: 5px 6px;
    border: 1px solid #9ca3af;
    overflow-wrap: break-word;
    text-align: left;
  }
  tr {
    break-inside: avoid;
  }
  th {
    background: #f0f2f4;
    font-weight: 600;
  }
  /* Otherwise the totals would be repeated on every printed page. */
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
  td.right,
  .date {
    white-space: nowrap;
  }
  dl {
    margin: 0;
    padding: 5px 0;
    border-top: 1px dashed #9ca3af;
    break-inside: avoid;
  }
  /* Values that don't fit beside their label go on the next line. */
  dl div {
    display: flex;
    flex-wrap: wrap;
    justify-content: space-between;
    gap: 0 8px;
    line-height: 1.5;
  }
  dd {
    margin: 0 0 0 auto;
    overflow-wrap: anywhere;
    text-align: right;
  }
  dl div:first-child,
  .sums {
    font-weight: 600;
  }
  .sums {
    border-top: 2px solid #1f2937;
    border-bottom: 1px dashed #9ca3af;
  }
  footer {
    display: flex;
    justify-content: space-between;
    margin-top: 8px;
    color: #6b7280;
    font-size: 10px;
  }
`

/** The report as a complete HTML page, for both preview and printing. */
export function reportSheet(
  { title, period, columns, rows, paged, shareField }: SheetContent,
  { scenic, createdAt, createdBy }: SheetFacts,
  options: PrintOptions,
): Markup {
  // Summed over the given rows only, so shares relate to these rows: 2500 of 10000 prints as 25%.
  // A total of 0 makes the shares 0%.
  const base = { field: shareField, total: sumOf(rows, shareField) }
  // Each text stays paired with its column, because `blocks` gets no separate list of columns as
  // `table` does.
  const texts = rows.map((row) => columns.map((column): CellText => [column, reportCell(row, column, base)]))
  // If `paged` is missing, the rows count as the complete list, and money and rates get totals
  // too.
  const sums = columns.map((column, index): CellText => [column, printFooterCell(column, index, rows, paged)])

  return printedPage(
    title,
    reportPrintStyle(options),
    html`<header>
        <h1>${title}</h1>
        <div class="facts">
          <span>景区：${scenic}</span><span>统计区间：${period.from} 至 ${period.to}</span
          ><span>生成时间：${createdAt}</span>
        </div>
      </header>
      <main>
        ${RECEIPT_PAPERS.includes(options.paper) ? blocks(texts, sums) : table(columns, texts, sums)}
      </main>
      <footer><span>制表人：${createdBy}</span><span>第 1 页 / 共 1 页</span></footer>`,
  )
}
