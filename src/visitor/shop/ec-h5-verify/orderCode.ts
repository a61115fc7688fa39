/** Cells along one side of the pattern. */
export const CODE_SIZE = 21

/** The three squares in the corners, as in a QR code. */
const CORNER_SIZE = 7
const CORNERS = [
  { column: 0, row: 0 },
  { column: CODE_SIZE - CORNER_SIZE, row: 0 },
  { column: 0, row: CODE_SIZE - CORNER_SIZE },
]
const MODULUS = 2 ** 32

/**
 * The dark cells, as column and row, of the pattern for an order number. It only looks like a QR code, and
 * encodes nothing: staff read the number below it.
 */
export function orderCodeCells(orderNo: string): Array<[column: number, row: number]> {
  if (!orderNo) return []
  let random = 7
  for (let i = 0; i < orderNo.length; i++) random = (random * 31 + orderNo.charCodeAt(i)) % MODULUS

  const cells: Array<[number, number]> = []
  for (let row = 0; row < CODE_SIZE; row++) {
    for (let column = 0; column < CODE_SIZE; column++) {
      // Not exact on purpose: products above 2^53 lose their last bits, and the pattern depends on that.
      random = (random * 1103515245 + 12345) % MODULUS
      const isRandomlyDark = ((random >>> 16) & 1) === 1
      if (isDarkInCorner(column, row) ?? isRandomlyDark) cells.push([column, row])
    }
  }
  return cells
}

/** Whether a cell in a corner square is dark. Undefined for all other cells. */
function isDarkInCorner(column: number, row: number): boolean | undefined {
  const square = CORNERS.find(
    (one) =>
      column >= one.column &&
      column < one.column + CORNER_SIZE &&
      row >= one.row &&
      row < one.row + CORNER_SIZE,
  )
  if (!square) return undefined
  // Rings around the centre of the square: 0 is the centre, 3 the border. Only ring 2 is light.
  const middle = (CORNER_SIZE - 1) / 2
  const ring = Math.max(Math.abs(column - square.column - middle), Math.abs(row - square.row - middle))
  return ring !== 2
}
