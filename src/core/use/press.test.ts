import { beforeAll, expect, it } from 'vitest'
import { guardPresses } from './press'

type Press = [key: string, on: 'delete' | 'confirm', atMs: number, repeat?: boolean]

beforeAll(guardPresses)
let clock = 0

/** The presses that reach their button. */
function press(presses: Press[]): string[] {
  document.body.innerHTML = '<button id="delete"></button><button id="confirm"></button>'
  clock += 10_000
  const reached: string[] = []
  document.body.onkeydown = ({ target, timeStamp }) =>
    reached.push(`${(target as Element).id} ${timeStamp - clock}`)
  for (const [key, on, at, repeat] of presses) {
    const event = new KeyboardEvent('keydown', { key, repeat, bubbles: true, cancelable: true })
    Object.defineProperty(event, 'timeStamp', { value: clock + at })
    document.getElementById(on)!.dispatchEvent(event)
  }
  return reached
}

it.each<[string, Press[], string[]]>([
  [
    'bounces',
    [
      ['Enter', 'delete', 0],
      ['Enter', 'confirm', 50],
    ],
    ['delete 0'],
  ],
  [
    'comes three times without a look',
    [
      ['Enter', 'delete', 0],
      [' ', 'confirm', 400],
      ['Enter', 'confirm', 800],
    ],
    ['delete 0'],
  ],
  [
    'is held down',
    [
      ['Enter', 'delete', 0],
      ['Enter', 'confirm', 900, true],
    ],
    ['delete 0'],
  ],
  [
    'hits the same again',
    [
      ['Enter', 'delete', 0],
      ['Enter', 'delete', 50],
    ],
    ['delete 0', 'delete 50'],
  ],
  [
    'comes after a look',
    [
      ['Enter', 'delete', 0],
      ['Enter', 'confirm', 600],
    ],
    ['delete 0', 'confirm 600'],
  ],
  [
    'follows a step of the user',
    [
      ['Enter', 'delete', 0],
      ['Tab', 'delete', 100],
      ['Enter', 'confirm', 200],
    ],
    ['delete 0', 'delete 100', 'confirm 200'],
  ],
])('a key that %s presses only what was meant', (_, presses, reached) => {
  expect(press(presses)).toEqual(reached)
})
