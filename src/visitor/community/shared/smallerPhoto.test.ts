/*
 * Checks which of two files `smallerPhoto` returns, told apart by their sizes: the original always
 * has 100 bytes, the faked copy 50 or 200.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { smallerPhoto } from './smallerPhoto'

/** Replaces the browser's canvas: the copy that it makes of a photo has this size. */
function fakeCanvas(bytes: number) {
  vi.stubGlobal(
    'Image',
    class {
      decode = async () => {}
    },
  )
  const canvas = HTMLCanvasElement.prototype
  const context = { fillRect() {}, drawImage() {} }
  const drawing = vi.spyOn(canvas, 'getContext').mockReturnValue(context as never)
  const copying = vi
    .spyOn(canvas, 'toBlob')
    .mockImplementation((done, type) => done(new Blob(['x'.repeat(bytes)], { type })))
  // Runs after a failed expectation too, so the fakes can't leak into the next case.
  onTestFinished(() => {
    vi.unstubAllGlobals()
    drawing.mockRestore()
    copying.mockRestore()
  })
}

// A larger JPEG copy still wins, since only the copy lacks the position; a PNG of 100 bytes is
// kept when its copy has 200.
it.each([
  ['a photo', 'image/jpeg', 50, 50],
  ['a photo that may contain a position', 'image/jpeg', 200, 200],
  ['a screenshot', 'image/png', 200, 100],
])(
  'smallerPhoto of %s (%s, 100 bytes) whose copy has %d bytes returns %d bytes',
  async (_, type, copied, sent) => {
    fakeCanvas(copied)
    expect((await smallerPhoto(new File(['o'.repeat(100)], 'a', { type }))).size).toBe(sent)
  },
)
