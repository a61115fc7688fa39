import { expect, test } from 'vitest'
import { addressHints, rememberHint } from './addressHints'

test('the newest names are kept, without overlong ones', () => {
  let known: string[] = []
  for (let i = 0; i <= 200; i++) known = rememberHint('town', `镇${i}`, known)
  known = rememberHint('town', '镇5', known)
  known = rememberHint('town', '长'.repeat(31), known)
  rememberHint('district', '西湖区', [])
  expect(addressHints('town')).toEqual(known)
  expect(known).toHaveLength(200)
  expect(known.slice(0, 2)).toEqual(['镇5', '镇200'])
  expect(known).not.toContain('镇0')
  expect(addressHints('district')).toEqual(['西湖区'])
})

test.each(['{"town":"镇"}', 'no json', '[]'])('an unreadable store holds no names: %s', (stored) => {
  localStorage.setItem('tp_addr_hints_v1', stored)
  expect(addressHints('town')).toEqual([])
})
