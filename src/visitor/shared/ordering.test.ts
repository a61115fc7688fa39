/*
 * Mixed category codes show the precedence: a ticket outranks food, and one souvenir is enough for
 * PHYSICAL.
 */
import { expect, it } from 'vitest'
import { productTypeOf } from './ordering'

it.each([
  [['ticket', 'FOOD'], 'TICKET'],
  [['HOTEL', 'souvenir'], 'PHYSICAL'],
  [['HOTEL'], 'VIRTUAL'],
  [[null, undefined], 'VIRTUAL'],
])('productTypeOf %j is %s', (codes, type) => expect(productTypeOf(...codes)).toBe(type))
