import { expect, it } from 'vitest'
import { loadPosDevices, usualPosDevices } from './posDevices'

it.each([
  ['nothing', null],
  ['no JSON', 'printer=1'],
  ['another value', '[1]'],
  ['empty records', '{"printer":null,"camera":{"model":"","status":""}}'],
])('starts with the defaults when %s is stored', (_name, stored) => {
  if (stored) localStorage.setItem('tp_pos_devices', stored)
  expect(loadPosDevices()).toEqual(usualPosDevices())
})

it('keeps what is stored and fills in the rest', () => {
  localStorage.setItem('tp_pos_devices', '{"printer":{"model":"USB 热敏打印机"}}')
  expect(loadPosDevices().printer).toEqual({ ...usualPosDevices().printer, model: 'USB 热敏打印机' })
})
