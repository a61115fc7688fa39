import { expect, it } from 'vitest'
import { filled } from './query'

it('keeps what a filter says, without blanks', () => {
  const filter = { keyword: ' 成人票 ', name: '  ', status: 0, open: false, area: undefined, day: null }
  expect(filled(filter)).toEqual({ keyword: '成人票', status: 0, open: false })
})
