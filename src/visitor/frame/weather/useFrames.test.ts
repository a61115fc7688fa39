/*
 * Drives `useFrames` by hand, with a queue in place of the browser's frames and a faked
 * `document.hidden`.
 */
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { mountComposable } from '#testing/mountComposable'
import { useFrames } from './useFrames'

it('useFrames pauses while the page is hidden, and continues without a jump', async () => {
  const frames: FrameRequestCallback[] = []
  // `push` returns the new length, which serves as the id. The id is therefore one more than the
  // index, as the cancel mock expects.
  const request = vi.spyOn(window, 'requestAnimationFrame').mockImplementation((frame) => frames.push(frame))
  const cancel = vi.spyOn(window, 'cancelAnimationFrame').mockImplementation((id) => delete frames[id - 1])
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(false)
  const show = async (visible: boolean) => {
    hidden.mockReturnValue(!visible)
    document.dispatchEvent(new Event('visibilitychange'))
    await nextTick()
  }
  // Empties the queue before running it, so that frames requested while drawing wait for the next
  // call.
  const showFrame = (time: number) => frames.splice(0).forEach((frame) => frame?.(time))

  const draw = vi.fn()
  const { leave } = mountComposable(() => useFrames(draw, () => true))
  showFrame(1000)
  showFrame(1016.67)
  expect(draw).toHaveBeenLastCalledWith(expect.closeTo(16.67), expect.closeTo(1))

  await show(false)
  showFrame(2000)
  expect(draw).toHaveBeenCalledTimes(2)

  await show(true)
  showFrame(9000)
  // Elapsed time still counts from the first frame at 1000, but the first frame after the pause
  // has no steps.
  expect(draw).toHaveBeenLastCalledWith(8000, 0)
  showFrame(9900)
  // 900 ms would be 54 steps, but the limit is 3.
  expect(draw).toHaveBeenLastCalledWith(8900, 3)

  leave()
  showFrame(9916)
  expect(draw).toHaveBeenCalledTimes(4)
  for (const spy of [request, cancel, hidden]) spy.mockRestore()
})
