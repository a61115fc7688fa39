import { expect, it, onTestFinished, vi } from 'vitest'
import { smallerPhoto } from './smallerPhoto'

/** A browser that makes a copy of so many bytes. */
function drawCopies(bytes: number) {
  vi.stubGlobal(
    'Image',
    class {
      decode = async () => {}
    },
  )
  const canvas = HTMLCanvasElement.prototype
  const pen = { fillRect() {}, drawImage() {} }
  const drawing = vi.spyOn(canvas, 'getContext').mockReturnValue(pen as never)
  const copying = vi
    .spyOn(canvas, 'toBlob')
    .mockImplementation((done, type) => done(new Blob(['x'.repeat(bytes)], { type })))
  onTestFinished(() => {
    vi.unstubAllGlobals()
    drawing.mockRestore()
    copying.mockRestore()
  })
}

it.each([
  ['a photo', 'image/jpeg', 50, 50],
  ['a photo that a camera wrote its place into', 'image/jpeg', 200, 200],
  ['a screenshot', 'image/png', 200, 100],
])('of %s (%s, 100 bytes) with a copy of %d bytes, sends %d', async (_, type, copied, sent) => {
  drawCopies(copied)
  expect((await smallerPhoto(new File(['o'.repeat(100)], 'a', { type }))).size).toBe(sent)
})
