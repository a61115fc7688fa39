import { ApiError } from './errors'

/**
 * Builds a path from a template: every value becomes exactly one segment, whatever it contains.
 *
 *     at`/api/v1/ticket-type/${id}/status`
 */
export function at(texts: TemplateStringsArray, ...values: Array<string | number>): string {
  return texts.reduce((path, text, i) => path + segment(values[i - 1]) + text)
}

function segment(value: string | number | undefined): string {
  const text = String(value ?? '').trim()
  if (text === '' || text === '.' || text === '..')
    throw new ApiError({ code: 400, msg: '编号无效，请检查后重试', refused: true })
  return encodeURIComponent(text)
}
