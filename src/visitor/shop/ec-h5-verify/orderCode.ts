/** Cells along one side of the pattern. */
export const CODE_SIZE = 21
const FINDER = 7
const FINDERS = [
  { column: 0, row: 0 },
  { column: CODE_SIZE - FINDER, row: 0 },
  { column: 0, row: CODE_SIZE - FINDER },
]
const WORD = 2 ** 32

/**
 * The dark cells, as column and row, of the pattern that stands for an order number. It is a picture
 * to be recognised by; nothing is encoded in it.
 */
export function orderCodeCells(orderNo: string): Array<[column: number, row: number]> {
  if (!orderNo) return []
  let draw = 7
  for (let i = 0; i < orderNo.length; i++) draw = (draw * 31 + orderNo.charCodeAt(i)) % WORD

  const cells: Array<[number, number]> = []
  for (let row = 0; row < CODE_SIZE; row++) {
    for (let column = 0; column < CODE_SIZE; column++) {
      // Products beyond 2^53 lose their last bits, and the pattern everybody knows has lost them too:
      // exact arithmetic would draw another one.
      draw = (draw * 1103515245 + 12345) % WORD
      if (finderCell(column, row) ?? ((draw >>> 16) & 1) === 1) cells.push([column, row])
    }
  }
  return cells
}

/** Whether a cell of the three corner squares is dark; undefined outside them. */
function finderCell(column: number, row: number): boolean | undefined {
  const square = FINDERS.find(
    (one) => column >= one.column && column < one.column + FINDER && row >= one.row && row < one.row + FINDER,
  )
  if (!square) return undefined
  const middle = (FINDER - 1) / 2
  const ring = Math.max(Math.abs(column - square.column - middle), Math.abs(row - square.row - middle))
  return ring !== 2
}
