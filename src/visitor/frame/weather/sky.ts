/*
 * Paints the background of a weather scene, and flashes for a thunderstorm. `drawSky` keeps
 * nothing between calls: it covers the canvas with a gradient, then adds a sun glow or a dark veil
 * where the scene needs it. `createLightning` keeps the time and strength of its flash in a
 * closure, so one returned function must serve all frames of a scene.
 */
import { rgbaOf } from '../skins'
import { randomIn, type Decoration, type Moment } from './particles'
import type { Palette, Scene } from './scenes'

const SUNLIGHT = '#ffe9a8'
const DIM_SCENES: Scene[] = ['rain', 'thunder', 'mist', 'cloudy']

interface Sky {
  scene: Scene
  accent?: Decoration
  palette: Palette
}

export function drawSky(
  context: CanvasRenderingContext2D,
  { scene, accent, palette }: Sky,
  { width, height, elapsed }: Moment,
): void {
  const cover = (fill: string | CanvasGradient) => {
    context.fillStyle = fill
    context.fillRect(0, 0, width, height)
  }

  const sky = context.createLinearGradient(0, 0, 0.35 * width, height)
  sky.addColorStop(0, palette[0])
  sky.addColorStop(0.55, palette[1])
  sky.addColorStop(1, palette[2])
  cover(sky)

  if (scene === 'sunny' || accent?.kind === 'sun' || accent?.kind === 'heat') {
    const colour = accent?.color ?? SUNLIGHT
    const x = 0.82 * width
    const y = 0.16 * height
    // The glow grows and shrinks by 6%: on a canvas of 400 by 800, the radius swings around 496
    // px.
    const radius = Math.max(width, height) * 0.62 * (1 + 0.06 * Math.sin(elapsed / 900))
    const sun = context.createRadialGradient(x, y, 0, x, y, radius)
    sun.addColorStop(0, rgbaOf(colour, 0.55))
    sun.addColorStop(0.45, rgbaOf(colour, 0.16))
    sun.addColorStop(1, rgbaOf(colour, 0))
    cover(sun)
  }
  // Comes last, so that the veil also dims a glow from the accent.
  if (DIM_SCENES.includes(scene)) cover('rgba(30,42,56,0.16)')
}

/** Returns a function that draws random flashes. Call it for each frame. */
export function createLightning() {
  let next: number | undefined
  let flash = 0

  return (context: CanvasRenderingContext2D, { width, height, elapsed, steps }: Moment): void => {
    next ??= elapsed + randomIn([600, 1600])
    // A flash fades from 1 to 0 in about 17 steps. Fading comes before the check below, so a new
    // flash is drawn once at full strength.
    flash = Math.max(0, flash - 0.06 * steps)
    if (elapsed >= next) {
      flash = 1
      next = elapsed + randomIn([2000, 5000])
    }
    if (!flash) return
    context.fillStyle = rgbaOf('#ffffff', 0.5 * flash)
    context.fillRect(0, 0, width, height)
  }
}
