import type { TripPlanRecord } from '@/core/records/ec/trips'
import { planAsLines, type Line } from './planTexts'

const WIDTH = 640
const MARGIN = 28
const BAR = 6
const FACE = "-apple-system, 'PingFang SC', 'Microsoft YaHei', 'Noto Sans SC', sans-serif"

/** Phones give an empty picture beyond 16 million pixels, and half of them are sharper than any phone's screen. */
const MOST_PIXELS = 8_000_000
const LONGEST_SIDE = 16_384

/** A phone needs a second for a long plan; in between, the page goes on. */
const LONGEST_STRETCH_MS = 30
const BAND = 400

const advanceOf = ({ size }: Line) => (size >= 20 ? 34 : size <= 12 ? 20 : 26)

export const heightOf = (lines: Line[]): number =>
  lines.reduce((height, line) => height + advanceOf(line), 2 * MARGIN)

/** As sharp as the screen, unless the picture is so long that it must be coarser. */
export const ratioFor = (height: number, wanted = window.devicePixelRatio || 1): number =>
  Math.min(wanted, LONGEST_SIDE / height, Math.sqrt(MOST_PIXELS / (WIDTH * height)))

/** The plan as a picture to keep. `colour` is that of the bar above it. */
export async function drawPlan(plan: TripPlanRecord, colour: string): Promise<Blob> {
  const lines = planAsLines(plan)
  const height = heightOf(lines)
  const ratio = ratioFor(height)
  const canvas = document.createElement('canvas')
  canvas.width = Math.floor(WIDTH * ratio)
  canvas.height = Math.floor(height * ratio)
  const pen = canvas.getContext('2d')
  if (!pen) throw new Error('no canvas')

  let rested = performance.now()
  async function paint(colour: string, draw: () => void) {
    pen!.fillStyle = colour
    draw()
    if (performance.now() - rested < LONGEST_STRETCH_MS) return
    await new Promise((goOn) => setTimeout(goOn))
    rested = performance.now()
  }

  pen.scale(ratio, ratio)
  for (let top = 0; top < height; top += BAND)
    await paint('#ffffff', () => pen.fillRect(0, top, WIDTH, BAND + 1)) // Without a seam.
  await paint(colour || '#2f8f6b', () => pen.fillRect(0, 0, WIDTH, BAR))
  let baseline = MARGIN + 10
  for (const line of lines) {
    pen.font = `${line.bold ? 'bold ' : ''}${line.size}px ${FACE}`
    await paint(line.grey ? '#8a9099' : '#1f2328', () => pen.fillText(line.text, MARGIN, baseline))
    baseline += advanceOf(line)
  }
  // Packed beside the page's own work, which a long picture would hold up.
  const picture = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/png'))
  if (!picture) throw new Error('canvas too large')
  return picture
}
