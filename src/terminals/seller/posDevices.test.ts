/*
 * Checks that damaged, empty or partial settings in the browser's storage still give a full record
 * for each peripheral.
 */
import { expect, it } from 'vitest'
import { loadPosDevices, defaultPosDevices } from './posDevices'

it.each([
  ['nothing', null],
  ['invalid JSON', 'printer=1'],
  ['another value', '[1]'],
  ['empty records', '{"printer":null,"camera":{"model":"","status":""}}'],
])('loadPosDevices returns the defaults when %s is stored', (_name, stored) => {
  // For null the storage stays empty, as on a new machine.
  if (stored) localStorage.setItem('tp_pos_devices', stored)
  expect(loadPosDevices()).toEqual(defaultPosDevices())
})

it('loadPosDevices adds defaults for missing fields', () => {
  // Only the model is stored; the other fields must come from the defaults.
  localStorage.setItem('tp_pos_devices', '{"printer":{"model":"USB 热敏打印机"}}')
  expect(loadPosDevices().printer).toEqual({ ...defaultPosDevices().printer, model: 'USB 热敏打印机' })
})
