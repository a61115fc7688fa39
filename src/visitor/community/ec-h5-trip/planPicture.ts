import type { TripPlanRecord } from '@/core/records/ec/trips'
import { planAsLines, type Line } from './planTexts'

const WIDTH = 640
const MARGIN = 28
const BAR_HEIGHT = 6
const FONTS = "-apple-system, 'PingFang SC', 'Microsoft YaHei', 'Noto Sans SC', sans-serif"

/**
 * Above 16 million pixels, or with a longer side, phones create an empty picture. Half as many pixels are sharp enough.
 */
const MAX_PIXELS = 8_000_000
const MAX_SIDE = 16_384

/** Drawing a long plan takes a phone about a second. It pauses after this time, so that the page can respond. */
const PAUSE_AFTER_MS = 30
/** The background is painted in parts of this height. */
const BAND_HEIGHT = 400

function lineHeightOf({ size }: Line): number {
  if (size >= 20) return 34
  return size <= 12 ? 20 : 26
}

export const heightOf = (lines: Line[]): number =>
  lines.reduce((height, line) => height + lineHeightOf(line), 2 * MARGIN)

/** Returns the picture's pixels per CSS pixel: as on the screen, or fewer if the picture would become too large. */
export const ratioFor = (height: number, screenRatio = window.devicePixelRatio || 1): number =>
  Math.min(screenRatio, MAX_SIDE / height, Math.sqrt(MAX_PIXELS / (WIDTH * height)))

/** Draws the plan as a PNG. `colour` is the colour of the bar at its top. */
export async function drawPlan(plan: TripPlanRecord, colour: string): Promise<Blob> {
  const lines = planAsLines(plan)
  const height = heightOf(lines)
  const ratio = ratioFor(height)
  const canvas = document.createElement('canvas')
  canvas.width = Math.floor(WIDTH * ratio)
  canvas.height = Math.floor(height * ratio)
  const context = canvas.getContext('2d')
  if (!context) throw new Error('no canvas')

  let lastPause = performance.now()
  async function paint(fill: string, draw: () => void) {
    context!.fillStyle = fill
    draw()
    if (performance.now() - lastPause < PAUSE_AFTER_MS) return
    await new Promise((resolve) => setTimeout(resolve))
    lastPause = performance.now()
  }

  context.scale(ratio, ratio)
  for (let top = 0; top < height; top += BAND_HEIGHT)
    await paint('#ffffff', () => context.fillRect(0, top, WIDTH, BAND_HEIGHT + 1)) // One pixel more avoids a seam.
  await paint(colour || '#2f8f6b', () => context.fillRect(0, 0, WIDTH, BAR_HEIGHT))
  let baseline = MARGIN + 10
  for (const line of lines) {
    context.font = `${line.bold ? 'bold ' : ''}${line.size}px ${FONTS}`
    await paint(line.grey ? '#8a9099' : '#1f2328', () => context.fillText(line.text, MARGIN, baseline))
    baseline += lineHeightOf(line)
  }
  // Asynchronous, unlike toDataURL, which would block the page for a long picture.
  const picture = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png'))
  if (!picture) throw new Error('canvas too large')
  return picture
}
