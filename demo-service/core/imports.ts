import type { Reader } from './input'
import { Refusal, refuse } from './refusal'

const MAX_IMPORTED_LINES = 500

export type Line = Record<string, unknown>

/**
 * The lines of an imported sheet. Their fields are only checked in `importLines`, so that a bad line doesn't stop
 * the others.
 */
export const lines: Reader<Line[]> = (value) => {
  const items = Array.isArray(value) ? value : []
  return items.length <= MAX_IMPORTED_LINES
    ? items.map((item) => (item && typeof item === 'object' ? item : {}))
    : refuse(`单次最多导入 ${MAX_IMPORTED_LINES} 行，本次 ${items.length} 行`)
}

/** Imports every valid line. Returns the others with their line number in the sheet and the reason. */
export function importLines(items: Line[], importLine: (item: Line) => void) {
  return items.flatMap((item, index) => {
    try {
      importLine(item)
      return []
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      // The first line of the sheet holds the headers.
      return [{ item, line: index + 2, reason: error.message }]
    }
  })
}
