/*
 * Pins down the pattern drawn for an order number: its exact cells, its three corner squares, and
 * the empty result without a number.
 */
import { expect, it } from 'vitest'
import { orderCodeCells } from './orderCode'

const darkColumnsOf = (orderNo: string, row: number) =>
  orderCodeCells(orderNo)
    .filter(([, cellRow]) => cellRow === row)
    .map(([column]) => column)

it('orderCodeCells always returns the same pattern for a number, including its rounding errors', () => {
  // Rows 7 to 13 touch no corner square, so these cells come from the random sequence alone.
  expect(darkColumnsOf('abc', 7)).toEqual([0, 1, 3, 4, 5, 6, 7, 9, 11, 12, 13, 16])
  expect(darkColumnsOf('abc', 8)).toEqual([0, 1, 5, 6, 7, 8, 9, 12, 13, 16, 18])
})

it('orderCodeCells contains complete corner squares for every number', () => {
  for (const orderNo of ['abc', 'EC2703090001', '单号']) {
    const corner = (column: number, row: number) =>
      orderCodeCells(orderNo)
        .filter(([x, y]) => x >= column && x < column + 7 && y >= row && y < row + 7)
        .map(([x, y]) => `${x - column},${y - row}`)
    // The border ring has 24 cells and the centre 3 × 3 = 9.
    expect(corner(0, 0)).toHaveLength(24 + 9)
    expect(corner(14, 0)).toEqual(corner(0, 0))
    expect(corner(0, 14)).toEqual(corner(0, 0))
    // In row 1 only the two border cells are dark. The five between them belong to the light ring.
    expect(corner(0, 0).filter((cell) => cell.endsWith(',1'))).toEqual(['0,1', '6,1'])
  }
})

it('orderCodeCells is empty without a number', () => expect(orderCodeCells('')).toEqual([]))
