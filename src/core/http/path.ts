import { ApiError } from './errors'

/**
 * Builds a request path. Each value is encoded as one segment, so that an id can't change the path:
 *
 *     apiPath`/api/v1/ticket-type/${id}/status`
 */
export function apiPath(texts: TemplateStringsArray, ...values: Array<string | number>): string {
  // `reduce` starts with the first text, so the first value belongs before the text with index 1.
  return texts.reduce((path, text, i) => path + encodedSegment(values[i - 1]) + text)
}

function encodedSegment(value: string | number | undefined): string {
  const text = String(value ?? '').trim()
  if (text === '' || text === '.' || text === '..')
    throw new ApiError({ code: 400, msg: '编号无效，请检查后重试', refused: true })
  return encodeURIComponent(text)
}
