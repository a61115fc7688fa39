/*
 * Sends events at exact times to the guard and records which of them still arrive. `acceptedKeys`
 * dispatches key presses in one go with a time stamp of their own, while `acceptedClicks` moves
 * fake timers from step to step, because its work and loads take time. Both count from `clock`,
 * which runs on through all cases, since the guard is installed once for all of them.
 */
import { beforeAll, expect, it, onTestFinished, vi } from 'vitest'
import { guardClicks, withClickLock, trackLoad } from './clickGuard'

type KeyPress = [key: string, on: 'field' | 'delete' | 'confirm', atMs: number, isHeldDown?: boolean]

beforeAll(guardClicks)
let clock = 0

/** Sends the keys, and returns those that the guard lets through, as "element time". */
function acceptedKeys(keyPresses: KeyPress[]): string[] {
  // New elements for each case, so that no button is the same one as in an earlier case.
  document.body.innerHTML =
    '<input id="field"><button id="delete">删除</button><button id="confirm">确定</button>'
  // Ten seconds between the starts of two cases. The longest lasts 2.4 s, so the last key of one
  // is far from the first of the next.
  clock += 10_000
  const accepted: string[] = []
  // A key counts as accepted if its event bubbles up to the body. Subtracting `clock` gives back
  // the time in the table, such as "confirm 600".
  document.body.onkeydown = ({ target, timeStamp }) =>
    accepted.push(`${(target as Element).id} ${timeStamp - clock}`)
  for (const [key, on, at, repeat] of keyPresses) {
    const event = new KeyboardEvent('keydown', { key, repeat, bubbles: true, cancelable: true })
    // `timeStamp` is read-only and set by the browser, so an own property hides it.
    Object.defineProperty(event, 'timeStamp', { value: clock + at })
    document.getElementById(on)!.dispatchEvent(event)
  }
  return accepted
}

// A pause is measured from the previous key, also an ignored one: `confirm` at 800 fails after a
// key at 400, but at 600 it passes after one at 0. In the case of two seconds, the first hit on
// `confirm` is at 400, so 2400 is the first that passes.
it.each<[string, KeyPress[], string[]]>([
  [
    'ignores an Enter that bounces onto another button',
    [
      ['Enter', 'delete', 0],
      ['Enter', 'confirm', 50],
    ],
    ['delete 0'],
  ],
  [
    'ignores every key on another button as long as they follow without a pause',
    [
      ['Enter', 'delete', 0],
      [' ', 'confirm', 400],
      ['Enter', 'confirm', 800],
    ],
    ['delete 0'],
  ],
  [
    'accepts another button that has been hit for two seconds',
    [
      ['Enter', 'delete', 0],
      ...[400, 800, 1200, 1600, 2000, 2400].map((at): KeyPress => ['Enter', 'confirm', at]),
    ],
    ['delete 0', 'confirm 2400'],
  ],
  [
    'ignores a key that is held down while the focus moves to another button',
    [
      ['Enter', 'delete', 0],
      ['Enter', 'confirm', 900, true],
    ],
    ['delete 0'],
  ],
  [
    'accepts a quick second Enter on the same button',
    [
      ['Enter', 'delete', 0],
      ['Enter', 'delete', 50],
    ],
    ['delete 0', 'delete 50'],
  ],
  [
    'accepts another button after a pause',
    [
      ['Enter', 'delete', 0],
      ['Enter', 'confirm', 600],
    ],
    ['delete 0', 'confirm 600'],
  ],
  [
    'accepts a button half a second after the Enter that left a field, even without a pause',
    [['Enter', 'field', 0], ...[100, 300, 600].map((at): KeyPress => ['Enter', 'confirm', at])],
    ['field 0', 'confirm 600'],
  ],
  [
    'accepts another button that the user has moved to with Tab',
    [
      ['Enter', 'delete', 0],
      ['Tab', 'delete', 100],
      ['Enter', 'confirm', 200],
    ],
    ['delete 0', 'delete 100', 'confirm 200'],
  ],
])('the guard of keys %s', (_, keyPresses, accepted) => {
  expect(acceptedKeys(keyPresses)).toEqual(accepted)
})

/**
 * A step of the user, or "load": data has just been loaded. All elements are at the same position, as if each had
 * taken the place of the one before; only "elsewhere" is at another one. A click on "send" or "next" runs work, which
 * takes no time, or three seconds if it is "slow".
 */
type Step = [
  at: number,
  step:
    | 'send'
    | 'next'
    | 'back'
    | 'nextBack'
    | 'row'
    | 'nextRow'
    | 'clearChoice'
    | 'clearNextChoice'
    | 'field'
    | 'type'
    | 'elsewhere'
    | 'load',
  work?: 'refused' | 'removes row' | 'slow',
]

/** Takes the steps, and returns the times of the clicks that the guard lets through, without those elsewhere. */
async function acceptedClicks(steps: Step[]): Promise<number[]> {
  vi.useFakeTimers({ toFake: ['setTimeout', 'performance'] })
  onTestFinished(() => void vi.useRealTimers())
  document.body.innerHTML =
    '<button id="send">购买</button><button id="next">支付</button><button id="elsewhere"></button>' +
    '<input id="field" />' +
    '<div><button id="back" aria-label="返回"></button><button id="nextBack" aria-label="返回"></button></div>' +
    '<ul><li><button id="row"></button></li><li><button id="nextRow"></button></li></ul>' +
    '<div class="el-select"><button id="clearChoice"></button><button id="clearNextChoice"></button><input /></div>'
  trackLoad(() => true)() // Replaces the time of the last load, which was measured by another clock.
  // Starts later than all earlier cases and than the fake clock, which is then moved forward until
  // `performance.now()` equals `clock`.
  clock = Math.max(clock, performance.now()) + 10_000
  await vi.advanceTimersByTimeAsync(clock - performance.now())
  const accepted: number[] = []
  for (const [at, step, work] of steps) {
    // Times in the table count from the start of the case, so only the difference is waited for.
    // Work that ends in between is finished on the way: "slow" work begun at 0 ends before a step
    // at 3100.
    await vi.advanceTimersByTimeAsync(clock + at - performance.now())
    if (step === 'load') {
      trackLoad(() => true)()
      continue
    }
    if (step === 'type') {
      // The first input is `field`, not the one inside the select.
      document.querySelector('input')!.dispatchEvent(new Event('input', { bubbles: true }))
      continue
    }
    const button = document.getElementById(step)!
    button.onclick = () => {
      if (step === 'elsewhere') return
      accepted.push(at)
      if (button.closest('li, div')) return // These run no work.
      const workMs = work === 'slow' ? 3000 : 0
      // Not awaited, so that further steps can happen while slow work is running. Without a
      // duration the work returns 0 instead of a promise.
      void withClickLock(() => workMs && new Promise((resolve) => setTimeout(resolve, workMs)), {
        isDone: () => work !== 'refused',
        removesRow: work === 'removes row',
      })
    }
    // The position comes from the event, not from the layout. So all buttons but "elsewhere" seem
    // to lie under the same point.
    const position = step === 'elsewhere' ? 300 : 100
    const click = new MouseEvent('click', {
      bubbles: true,
      detail: 1,
      clientX: position,
      clientY: position,
    })
    // Puts the click on the same fake clock as the loads and the work.
    Object.defineProperty(click, 'timeStamp', { value: performance.now() })
    button.dispatchEvent(click)
  }
  // Lets work that is still running end before the real timers come back.
  await vi.runAllTimersAsync()
  return accepted
}

// The repeated clicks on `send` show the wait after a result: 500 is ignored, 1000 passes, and
// 1500 is again only 500 ms after an accepted one. After slow work, time counts from its end at
// 3000, so 3100 is too early and 3900 is not.
it.each<[string, Step[], number[]]>([
  [
    'accepts the same button again once its result could be seen',
    [0, 500, 1000, 1500].map((at) => [at, 'send']),
    [0, 1000],
  ],
  [
    'accepts the same button at once after a refusal',
    [
      [0, 'send', 'refused'],
      [100, 'send'],
    ],
    [0, 100],
  ],
  [
    'accepts the same button at once after the user has typed',
    [
      [0, 'send'],
      [100, 'type'],
      [200, 'send'],
    ],
    [0, 200],
  ],
  [
    'accepts the same button at once after a click elsewhere',
    [
      [0, 'send'],
      [100, 'elsewhere'],
      [200, 'send'],
    ],
    [0, 200],
  ],
  [
    'ignores quick clicks on a button that has taken the place of the first',
    [[0, 'send'], ...[450, 900].map((at): Step => [at, 'next'])],
    [0],
  ],
  [
    'accepts a new button that has been clicked for two seconds',
    [[0, 'send'], ...[400, 1000, 1600, 2200, 2800].map((at): Step => [at, 'next'])],
    [0, 2800],
  ],
  [
    'accepts a new button after a pause',
    [[0, 'send'], ...[450, 1200].map((at): Step => [at, 'next'])],
    [0, 1200],
  ],
  [
    'ignores a click on data that has just appeared',
    [
      [0, 'send'],
      [2000, 'load'],
      [2100, 'next'],
      [3000, 'next'],
    ],
    [0, 3000],
  ],
  [
    'ignores a click on a button that has just appeared after slow work',
    [
      [0, 'send', 'slow'],
      [3100, 'next'],
      [3900, 'next'],
    ],
    [0, 3900],
  ],
  [
    'accepts quick clicks on the back buttons of several pages',
    [
      [0, 'back'],
      [300, 'nextBack'],
    ],
    [0, 300],
  ],
  [
    'accepts the same button of the next row half a second later',
    [[0, 'row'], ...[250, 550].map((at): Step => [at, 'nextRow'])],
    [0, 550],
  ],
  [
    'accepts a field that has taken the place, but not the second half of a double click',
    [
      [0, 'row'],
      [150, 'field'],
      [400, 'field'],
      [800, 'next'],
    ],
    [0, 400],
  ],
  [
    'ignores quick clicks that would clear the next choice as well',
    [[0, 'clearChoice'], ...[300, 600].map((at): Step => [at, 'clearNextChoice'])],
    [0],
  ],
  [
    'ignores a button in a list that moves up, as long as clicks follow without a pause',
    [0, 500, 1000, 1500].map((at) => [at, 'send', 'removes row']),
    [0],
  ],
])('the guard of clicks %s', async (_, steps, accepted) => {
  expect(await acceptedClicks(steps)).toEqual(accepted)
})
