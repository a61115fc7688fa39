import { expect, it } from 'vitest'
import { productTypeOf } from './ordering'

it.each([
  [['ticket', 'FOOD'], 'TICKET'],
  [['HOTEL', 'souvenir'], 'PHYSICAL'],
  [['HOTEL'], 'VIRTUAL'],
  [[null, undefined], 'VIRTUAL'],
])('%j make an order of type %s', (codes, type) => expect(productTypeOf(...codes)).toBe(type))
