/*
 * Checks which storage and position are used as a simulated shell comes and goes within one test,
 * then how single position values are parsed.
 */
import { expect, it, onTestFinished } from 'vitest'
import { pretendShell } from '#testing/shell'
import { isInShell, isShellPresent, machineStore, positionFrom, shellPosition } from './shell'

it('machineStore uses the storage of the app, or local storage without the app', () => {
  // Lands in local storage, as no shell is there yet. The later reads show that the two stores
  // share no texts.
  machineStore.write('hh_tx', '[]')
  const leave = pretendShell({ position: { lng: 118.1, lat: 24.5 } })
  // Also removes the shell if an expectation fails before `leave()` is reached below.
  onTestFinished(leave)
  expect([isInShell(), isShellPresent(), machineStore.read('hh_tx')]).toEqual([true, true, ''])
  expect(shellPosition()).toEqual({ lng: 118.1, lat: 24.5 })
  machineStore.write('hh_tx', '[1]')
  expect(machineStore.read('hh_tx')).toBe('[1]')

  leave()
  expect([isInShell(), isShellPresent(), machineStore.read('hh_tx')]).toEqual([false, false, '[]'])
  expect(shellPosition()).toBeUndefined()
})

// One zero is a real coordinate; only 0 and 0 together mean no position. Numbers written as texts
// are refused, because `Number.isFinite` doesn't convert them.
it.each([
  ['{"lng":118.1,"lat":24.5}', { lng: 118.1, lat: 24.5 }],
  [
    { lng: 0, lat: 24.5 },
    { lng: 0, lat: 24.5 },
  ],
  [{ lng: 0, lat: 0 }, undefined],
  [{ lng: '118.1', lat: '24.5' }, undefined],
  ['{"lng":118', undefined],
  [null, undefined],
])('positionFrom reads %o', (value, position) => {
  expect(positionFrom(value)).toEqual(position)
})
