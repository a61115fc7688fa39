/*
 * Checks that names are stored newest first within their limits, and that unusable stored data
 * gives an empty list.
 */
import { expect, test } from 'vitest'
import { addressHints, rememberHint } from './addressHints'

test('rememberHint stores the 200 newest names, except those over 30 characters', () => {
  let names: string[] = []
  // Adds 201 names, so "镇0" drops out. Entering "镇5" again only moves it to the front.
  for (let i = 0; i <= 200; i++) names = rememberHint('town', `镇${i}`, names)
  names = rememberHint('town', '镇5', names)
  names = rememberHint('town', '长'.repeat(31), names)
  rememberHint('district', '西湖区', [])
  expect(addressHints('town')).toEqual(names)
  expect(names).toHaveLength(200)
  expect(names.slice(0, 2)).toEqual(['镇5', '镇200'])
  expect(names).not.toContain('镇0')
  expect(addressHints('district')).toEqual(['西湖区'])
})

test.each(['{"town":"镇"}', 'no json', '[]'])('addressHints is empty for the invalid data %s', (stored) => {
  localStorage.setItem('tp_addr_hints_v1', stored)
  expect(addressHints('town')).toEqual([])
})
