const REFERENCES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
}

/** Markup that is safe to show: only `html` makes it. */
class Markup {
  constructor(private readonly text: string) {}
  toString(): string {
    return this.text
  }
}
export type { Markup }

type Value = Markup | string | number | boolean | null | undefined | readonly Value[]

function safe(value: Value): string {
  if (value instanceof Markup) return value.toString()
  if (Array.isArray(value)) return value.map(safe).join('')
  if (value === null || value === undefined || typeof value === 'boolean') return ''
  return String(value).replace(/[&<>"']/g, (character) => REFERENCES[character]!)
}

/**
 * Builds a page for the printer. Every value stands there as text, whatever it contains; a list of
 * pieces and pieces made by `html` itself go in as they are:
 *
 *     html`<ul>${names.map((name) => html`<li>${name}</li>`)}</ul>`
 */
export const html = (texts: TemplateStringsArray, ...values: Value[]): Markup =>
  new Markup(texts.reduce((page, text, i) => page + safe(values[i - 1]) + text))

/** The same for a page's styles; by this name the formatter knows what they are. */
export const css = html

/** A whole page; `style` is made by `css`. */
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
