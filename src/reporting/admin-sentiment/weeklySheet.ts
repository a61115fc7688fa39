/*
 * Wraps the text of the weekly report in a printable page, where pre-wrap keeps its line breaks
 * and still wraps long lines.
 */
import { css, html, printedPage, type Markup } from '@/core/lib/markup'

const STYLE = css`
  body {
    margin: 0;
    padding: 36px;
  }
  pre {
    margin: 0;
    font-family: 'PingFang SC', 'Microsoft YaHei', 'Noto Sans SC', 'Noto Sans CJK SC', sans-serif;
    line-height: 1.8;
    white-space: pre-wrap;
    overflow-wrap: anywhere;
  }
`

export const weeklySheet = (text: string): Markup => printedPage('舆情周报', STYLE, html`<pre>${text}</pre>`)
