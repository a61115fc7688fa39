/*
 * Sends made-up presses through `guardPresses` and lists those that still reach their button. Keys
 * go through `press`, which stamps its own times on the events. Clicks go through `sendingHand`,
 * which runs on fake timers, since `holdPressed` and `noteLoad` read the clock and wait. The guard
 * is set up once and remembers earlier presses, so both share `clock`, which goes up by at least
 * 10 seconds for each case.
 */
import { beforeAll, expect, it, onTestFinished, vi } from 'vitest'
import { guardPresses, holdPressed, noteLoad } from './press'

type Press = [key: string, on: 'field' | 'delete' | 'confirm', atMs: number, repeat?: boolean]

beforeAll(guardPresses)
let clock = 0

/** The presses that reach their button. */
function press(presses: Press[]): string[] {
  document.body.innerHTML =
    '<input id="field"><button id="delete">删除</button><button id="confirm">确定</button>'
  clock += 10_000
  const reached: string[] = []
  // The guard listens on the document in the capture phase, so a dropped press never gets down to
  // the body.
  document.body.onkeydown = ({ target, timeStamp }) =>
    reached.push(`${(target as Element).id} ${timeStamp - clock}`)
  for (const [key, on, at, repeat] of presses) {
    const event = new KeyboardEvent('keydown', { key, repeat, bubbles: true, cancelable: true })
    // `timeStamp` can only be read, so the event gets a property of its own that hides it.
    Object.defineProperty(event, 'timeStamp', { value: clock + at })
    document.getElementById(on)!.dispatchEvent(event)
  }
  return reached
}

// A new button counts after 500 ms without a press, counted anew from each dropped one, or after
// 2000 ms of pressing on. Pressed at 400 and 800, "confirm" is dropped twice, as 800 − 400 is
// below 500; at 2400 it counts, as 2400 − 400 reaches 2000. After a field the 500 ms aren't
// counted anew, so 600 counts.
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
    'is pressed on and on',
    [
      ['Enter', 'delete', 0],
      ...[400, 800, 1200, 1600, 2000, 2400].map((at): Press => ['Enter', 'confirm', at]),
    ],
    ['delete 0', 'confirm 2400'],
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
    'ended a text, and soon presses on',
    [['Enter', 'field', 0], ...[100, 300, 600].map((at): Press => ['Enter', 'confirm', at])],
    ['field 0', 'confirm 600'],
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

/**
 * "next" takes the place of "send", and "shows" is data that comes. "row" stands where rows move up, "cross" where
 * the choices in a select do.
 */
type Act = [
  at: number,
  act: 'send' | 'next' | 'row' | 'nextRow' | 'cross' | 'nextCross' | 'field' | 'type' | 'other' | 'shows',
  result?: 'refused' | 'moves others',
]

/** When "send" and "next" were heard, by a hand that acts at these times. */
async function sendingHand(acts: Act[]): Promise<number[]> {
  vi.useFakeTimers({ toFake: ['setTimeout', 'performance'] })
  onTestFinished(() => void vi.useRealTimers())
  document.body.innerHTML =
    '<button id="send">购买</button><button id="next">支付</button><button id="other"></button><input id="field" />' +
    '<ul><li><button id="row"></button></li><li><button id="nextRow"></button></li></ul>' +
    '<div class="el-select"><button id="cross"></button><button id="nextCross"></button><input /></div>'
  noteLoad(() => true)() // What came before, by another clock.
  // The fake clock starts anew for each case, but the guard still knows the times of the case
  // before, and the clock has to be past them.
  clock = Math.max(clock, performance.now()) + 10_000
  await vi.advanceTimersByTimeAsync(clock - performance.now())
  const heard: number[] = []
  for (const [at, act, result] of acts) {
    await vi.advanceTimersByTimeAsync(clock + at - performance.now())
    if (act === 'shows') {
      noteLoad(() => true)()
      continue
    }
    if (act === 'type') {
      document.querySelector('input')!.dispatchEvent(new Event('input', { bubbles: true }))
      continue
    }
    const button = document.getElementById(act)!
    button.onclick = () => {
      if (act === 'other') return
      heard.push(at)
      // Rows and crosses are left to the rule for quick presses alone.
      if (button.closest('li, div')) return // Nothing is sent.
      void holdPressed(() => {}, {
        isDone: () => result !== 'refused',
        movesOthers: result === 'moves others',
      })
    }
    const place = act === 'other' ? 300 : 100
    // With `detail` 0 the guard would take it for a press without a place.
    const click = new MouseEvent('click', { bubbles: true, detail: 1, clientX: place, clientY: place })
    Object.defineProperty(click, 'timeStamp', { value: performance.now() })
    button.dispatchEvent(click)
  }
  // Lets the last hold get its end, so that it can't reach into the next case.
  await vi.runAllTimersAsync()
  return heard
}

// A hold ends 700 ms after the change, and each press on something new there moves that end to 700
// ms after itself, up to 2700. So 450 moves it to 1150: 900 is dropped, 1200 counts. For
// "insists", 2200 would give 2900, but the limit is 2700, and 2800 counts. Pressing "send" itself
// leaves the end at 700, unless rows move up.
it.each<[string, Act[], number[]]>([
  ['presses on', [0, 500, 1000, 1500].map((at) => [at, 'send']), [0, 1000]],
  [
    'was refused',
    [
      [0, 'send', 'refused'],
      [100, 'send'],
    ],
    [0, 100],
  ],
  [
    'types the next one',
    [
      [0, 'send'],
      [100, 'type'],
      [200, 'send'],
    ],
    [0, 200],
  ],
  [
    'chooses something else',
    [
      [0, 'send'],
      [100, 'other'],
      [200, 'send'],
    ],
    [0, 200],
  ],
  ['taps three times', [[0, 'send'], ...[450, 900].map((at): Act => [at, 'next'])], [0]],
  ['insists', [[0, 'send'], ...[400, 1000, 1600, 2200, 2800].map((at): Act => [at, 'next'])], [0, 2800]],
  ['rests', [[0, 'send'], ...[450, 1200].map((at): Act => [at, 'next'])], [0, 1200]],
  [
    'taps as the next page shows',
    [
      [0, 'send'],
      [2000, 'shows'],
      [2100, 'next'],
      [3000, 'next'],
    ],
    [0, 3000],
  ],
  [
    'removes one row after the other',
    [[0, 'row'], ...[250, 550].map((at): Act => [at, 'nextRow'])],
    [0, 550],
  ],
  [
    'chooses in one field after the other, the first time with a double click',
    [
      [0, 'row'],
      [150, 'field'],
      [400, 'field'],
      [800, 'next'],
    ],
    [0, 400],
  ],
  ['takes back one choice', [[0, 'cross'], ...[300, 600].map((at): Act => [at, 'nextCross'])], [0]],
  ['presses on while rows move up', [0, 500, 1000, 1500].map((at) => [at, 'send', 'moves others']), [0]],
])('whoever %s is heard when they could look', async (_, acts, heard) => {
  expect(await sendingHand(acts)).toEqual(heard)
})
