const REFERENCES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
}

/** HTML that is safe to show. Only `html` creates it. */
class Markup {
  constructor(private readonly text: string) {}
  toString(): string {
    return this.text
  }
}
export type { Markup }

type Value = Markup | string | number | boolean | null | undefined | readonly Value[]

function escaped(value: Value): string {
  if (value instanceof Markup) return value.toString()
  if (Array.isArray(value)) return value.map(escaped).join('')
  if (value === null || value === undefined || typeof value === 'boolean') return ''
  return String(value).replace(/[&<>"']/g, (character) => REFERENCES[character]!)
}

/**
 * Builds HTML for printing. Values are escaped, so that they show as text. Only values made by `html` itself
 * are inserted unchanged, also in a list:
 *
 *     html`<ul>${names.map((name) => html`<li>${name}</li>`)}</ul>`
 */
export const html = (texts: TemplateStringsArray, ...values: Value[]): Markup =>
  // `reduce` starts with the first text, so the first value belongs before the text with index 1.
  new Markup(texts.reduce((page, text, i) => page + escaped(values[i - 1]) + text))

/** Same as `html`, for styles. Prettier formats CSS by this name. */
export const css = html

/** A whole HTML page. Create `style` with `css`. */
export const printedPage = (title: string, style: Markup, body: Markup): Markup =>
  html`<!doctype html>
    <html lang="zh-CN">
      <head>
        <meta charset="utf-8" />
        <title>${title}</title>
        <style>
          ${style}
        </style>
      </head>
      <body>
        ${body}
      </body>
    </html>`
