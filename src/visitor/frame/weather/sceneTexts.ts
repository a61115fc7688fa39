/*
 * Draws the title, subtitle and meta text of a scene in white, centred on a canvas. `drawTexts`
 * sets the shared canvas state once, then passes each text to `write`, which puts a bar behind it
 * first if the line asks for one. Positions and font sizes follow from the width and height of the
 * moment, and the state of the caller is restored at the end.
 */
import type { Moment } from './particles'

const FONTS = '"PingFang SC", "Microsoft YaHei", system-ui, sans-serif'
const TITLE_FONTS = `"PingFang SC", "Hiragino Sans GB", "Microsoft YaHei", system-ui, sans-serif`
/** Space left and right, in px. Text that is too long for the rest is drawn narrower. */
const MARGIN = 28

export interface SceneTexts {
  title: string
  subtitle: string
  meta: string
}

interface Line {
  y: number
  font: string
  opacity: number
  shadow: { opacity: number; blur: number; offset?: number }
  /** Draws a dark bar behind the text: small text is hard to read on a bright sky. */
  hasBar?: boolean
}

export function drawTexts(
  context: CanvasRenderingContext2D,
  { title, subtitle, meta }: SceneTexts,
  { width, height, elapsed }: Moment,
): void {
  // The canvas doesn't scale shadows.
  const scale = context.getTransform().d
  const drawBar = (length: number, y: number) => {
    const halfLength = Math.min(length, width - 2 * MARGIN) / 2
    // The previous text left its shadow on the context, and the bar would be drawn with it.
    context.shadowColor = 'transparent'
    context.beginPath()
    // The round caps add 16 px at each end, half the line width. So even the longest bar, `width -
    // 56`, stays 12 px away from the edges.
    context.moveTo(width / 2 - halfLength, y)
    context.lineTo(width / 2 + halfLength, y)
    context.stroke()
  }
  const write = (text: string, { y, font, opacity, shadow, hasBar }: Line) => {
    if (!text) return
    context.font = font
    // The font must be set by now, because `measureText` uses it.
    if (hasBar) drawBar(context.measureText(text).width, y)
    context.fillStyle = `rgba(255,255,255,${opacity})`
    context.shadowColor = `rgba(20,32,44,${shadow.opacity})`
    context.shadowBlur = shadow.blur * scale
    context.shadowOffsetY = (shadow.offset ?? 0) * scale
    context.fillText(text, width / 2, y, width - 2 * MARGIN)
  }

  context.save()
  context.textAlign = 'center'
  context.textBaseline = 'middle'
  context.strokeStyle = 'rgba(20,32,44,0.42)'
  context.lineWidth = 32
  context.lineCap = 'round'
  // At a width of 375 the title is 90 px high, and from 400 on it stays at 96. Only its height on
  // the canvas swings, by 3 px.
  write(title, {
    y: 0.42 * height + 3 * Math.sin(elapsed / 1400),
    font: `700 ${Math.min(96, Math.round(0.24 * width))}px ${TITLE_FONTS}`,
    opacity: 1,
    shadow: { opacity: 0.35, blur: 18, offset: 4 },
  })
  write(subtitle, {
    y: 0.42 * height + Math.min(78, 0.2 * width),
    font: `500 ${Math.round(Math.min(20, 0.052 * width))}px ${FONTS}`,
    opacity: 0.92,
    shadow: { opacity: 0.3, blur: 10 },
    hasBar: true,
  })
  write(meta, {
    y: height - 78,
    font: `500 ${Math.round(Math.min(16, 0.042 * width))}px ${FONTS}`,
    opacity: 0.88,
    shadow: { opacity: 0.28, blur: 8 },
    hasBar: true,
  })
  context.restore()
}
