import type { Reader } from './input'
import { Refusal, refuse } from './refusal'

const MOST_IMPORTED = 500

export type Line = Record<string, unknown>

/** Looked at line by line, so that a bad one doesn't stop the others. */
export const lines: Reader<Line[]> = (value) => {
  const items = Array.isArray(value) ? value : []
  return items.length <= MOST_IMPORTED
    ? items.map((item) => (item && typeof item === 'object' ? item : {}))
    : refuse(`单次最多导入 ${MOST_IMPORTED} 行，本次 ${items.length} 行`)
}

/** Takes every good line, and says of the others where they stand in the sheet and why they were refused. */
export function takeLines(items: Line[], take: (item: Line) => void) {
  return items.flatMap((item, index) => {
    try {
      take(item)
      return []
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      // The first line of the sheet holds the headers.
      return [{ item, line: index + 2, reason: error.message }]
    }
  })
}
