import { rgbaOf } from '../skins'
import type { Scene } from './scenes'

type ParticleKind =
  'rain' | 'snow' | 'petal' | 'leaf' | 'spark' | 'dew' | 'frost' | 'heat' | 'mist' | 'thunder'

/** What a season adds to the picture. A "sun" has no particles; `drawSky` uses its colour. */
export interface Decoration {
  kind: ParticleKind | 'sun'
  color: string
  count: number
  /** Length of a rain streak, radius of any other particle. */
  size: number
}

/** One frame of a scene. */
export interface Moment {
  width: number
  height: number
  /** Milliseconds since the start of the scene. */
  elapsed: number
  /** Time since the last frame, in sixtieths of a second. */
  steps: number
}

interface WeatherParticle {
  kind: ParticleKind
  color: string
  x: number
  y: number
  /** Shifts the swaying and twinkling, so that the particles don't move all in the same way. */
  phase: number
  /** Angle in radians, and its change per step. */
  rot: number
  spin: number
  /** Speed in px per step. */
  vx: number
  vy: number
  /** Length of a rain streak, radius of any other particle. */
  size: number
  sway: number
  twinkle: number
  alpha: number
}

type Range = [from: number, to: number]
/** Ranges for the random values of a new particle. */
type StartRanges = Record<'vy' | 'size', Range> & Partial<Record<'vx' | 'sway' | 'twinkle' | 'alpha', Range>>
/** Moves a particle for the next frame. */
type Move = (particle: WeatherParticle, moment: Moment) => void
type Draw = (context: CanvasRenderingContext2D, particle: WeatherParticle, moment: Moment) => void

/** A random number in a range. */
export const randomIn = ([from, to]: Range): number => from + Math.random() * (to - from)

/** Falls and sways. When the particle is `margin` px below the picture, it starts again in the range `above`. */
const fall =
  (swayMs: number, margin: number, above: Range): Move =>
  (particle, { width, height, elapsed, steps }) => {
    particle.y += particle.vy * steps
    particle.x += Math.sin(elapsed / swayMs + particle.phase) * particle.sway * steps
    if (particle.y <= height + margin) return
    particle.y = randomIn(above)
    particle.x = randomIn([0, width])
  }

const fallSlowly = fall(800, 16, [-50, -10])
/** Like `fall`, and also turns. */
const flutter: Move = (particle, moment) => {
  fallSlowly(particle, moment)
  particle.rot += particle.spin * moment.steps
}

/** Rises. When the particle is `above` px above the picture, it starts again `below` px below it. */
const rise =
  (above: number, below: number): Move =>
  (particle, { width, height, steps }) => {
    particle.y += particle.vy * steps
    if (particle.y >= -above) return
    particle.y = height + below
    particle.x = randomIn([0, width])
  }

function fillDisc(context: CanvasRenderingContext2D, x: number, y: number, radius: number) {
  context.beginPath()
  context.arc(x, y, radius, 0, 2 * Math.PI)
  context.fill()
}

const drawDisc: Draw = (context, { x, y, size }) => fillDisc(context, x, y, size)

const drawEllipse =
  (flatness: number): Draw =>
  (context, { x, y, size, rot }) => {
    context.beginPath()
    context.ellipse(x, y, size, size * flatness, rot, 0, 2 * Math.PI)
    context.fill()
  }

/** Brightness of a twinkling particle, between 0 and 1. */
const brightnessOf = ({ twinkle, phase }: WeatherParticle, { elapsed }: Moment) =>
  Math.abs(Math.sin((elapsed * twinkle) / 100 + phase))

const drawSpark: Draw = (context, particle, moment) => {
  context.globalAlpha = particle.alpha * (0.25 + 0.75 * brightnessOf(particle, moment))
  drawDisc(context, particle, moment)
}

const drawDew: Draw = (context, particle, moment) => {
  const { x, y, size } = particle
  context.globalAlpha = 0.35 + 0.5 * brightnessOf(particle, moment)
  fillDisc(context, x, y, size)
  context.globalAlpha = 0.85
  context.fillStyle = '#fff'
  fillDisc(context, x - 0.3 * size, y - 0.3 * size, 0.35 * size)
}

const drawStreak: Draw = (context, { x, y, vx, size }) => {
  context.lineWidth = 1.3
  context.beginPath()
  context.moveTo(x, y)
  context.lineTo(x + 1.6 * vx, y + size)
  context.stroke()
}

const drawStar: Draw = (context, { x, y, size, rot }) => {
  context.lineWidth = 1.1
  context.beginPath()
  for (let arm = 0; arm < 3; arm++) {
    const angle = rot + (arm * Math.PI) / 3
    const dx = size * Math.cos(angle)
    const dy = size * Math.sin(angle)
    context.moveTo(x - dx, y - dy)
    context.lineTo(x + dx, y + dy)
  }
  context.stroke()
}

const drawShimmer: Draw = (context, { x, y, size, phase }, { elapsed }) => {
  context.lineWidth = 2.2
  context.beginPath()
  for (let point = 0; point <= 20; point++) {
    context.lineTo(x + (size * point) / 10, y + 4 * Math.sin(point / 2.2 + elapsed / 420 + phase))
  }
  context.stroke()
}

const drawFog: Draw = (context, { x, y, size, color }) => {
  const fog = context.createRadialGradient(0, 0, 0, 0, 0, size)
  fog.addColorStop(0, color)
  fog.addColorStop(1, rgbaOf('#ffffff', 0))
  context.save()
  context.translate(x, y)
  // Scales the canvas, not only the circle: the gradient must become flat too, or it would have hard edges.
  context.scale(1, 0.34)
  context.fillStyle = fog
  fillDisc(context, 0, 0, size)
  context.restore()
}

const fallStraight: Move = (particle, { width, height, steps }) => {
  particle.y += particle.vy * steps
  particle.x += particle.vx * steps
  if (particle.x < -40) particle.x = width + 20
  if (particle.y <= height + 20) return
  particle.y = randomIn([-60, -10])
  particle.x = randomIn([-40, width])
}

const drift: Move = (particle, { width, steps }) => {
  particle.x += particle.vx * steps
  if (particle.x > width + particle.size) particle.x = -particle.size
}

const sink: Move = (particle, { height, steps }) => {
  particle.y += particle.vy * steps
  if (particle.y > height) particle.y = -10
}

const KINDS: Record<ParticleKind, { start: StartRanges; move: Move; draw: Draw }> = {
  rain: {
    start: { vy: [9, 15], vx: [-1.6, -0.8], size: [11, 18], alpha: [0.35, 0.7] },
    move: fallStraight,
    draw: drawStreak,
  },
  snow: {
    start: { vy: [0.7, 1.9], size: [1.6, 3.4], sway: [0.4, 1.3], alpha: [0.55, 0.95] },
    move: fall(700, 12, [-40, -8]),
    draw: drawDisc,
  },
  frost: {
    start: { vy: [0.25, 0.8], size: [3, 6], sway: [0.3, 0.9], alpha: [0.5, 0.9] },
    move: fall(700, 12, [-40, -8]),
    draw: drawStar,
  },
  petal: {
    start: { vy: [0.8, 1.8], size: [5, 9], sway: [0.8, 1.8], alpha: [0.6, 0.9] },
    move: flutter,
    draw: drawEllipse(0.62),
  },
  leaf: {
    start: { vy: [1, 2.2], size: [6, 11], sway: [1, 2.2], alpha: [0.55, 0.85] },
    move: flutter,
    draw: drawEllipse(0.42),
  },
  spark: {
    start: { vy: [-0.35, -0.1], size: [2, 4.5], twinkle: [0.02, 0.06], alpha: [0.35, 0.8] },
    move: rise(12, 12),
    draw: drawSpark,
  },
  dew: {
    start: { vy: [-0.25, -0.05], size: [2, 4], twinkle: [0.01, 0.03] },
    move: rise(12, 12),
    draw: drawDew,
  },
  heat: {
    start: { vy: [-0.4, -0.15], size: [26, 54], alpha: [0.06, 0.14] },
    move: rise(60, 40),
    draw: drawShimmer,
  },
  mist: {
    start: { vy: [0, 0], vx: [0.15, 0.45], size: [90, 190], alpha: [0.1, 0.22] },
    move: drift,
    draw: drawFog,
  },
  thunder: {
    start: { vy: [0.5, 1.2], size: [3, 3], alpha: [0.6, 0.6] },
    move: sink,
    draw: drawDisc,
  },
}

/** The particles of each kind of weather. Their sizes are random. */
const WEATHER: Record<Scene, Array<[kind: ParticleKind, color: string, count: number]>> = {
  rain: [['rain', '#cfe0f2', 110]],
  thunder: [['rain', '#d8e4f2', 90]],
  snow: [['snow', '#ffffff', 90]],
  mist: [['mist', '#ffffff', 5]],
  sunny: [['spark', '#fff3c4', 22]],
  cloudy: [['spark', '#e8eef4', 10]],
}

const NONE: Range = [0, 0]

function createParticle(
  kind: ParticleKind,
  color: string,
  size: number,
  { width, height }: Pick<Moment, 'width' | 'height'>,
): WeatherParticle {
  const { start } = KINDS[kind]
  const vy = randomIn(start.vy)
  return {
    kind,
    color,
    x: randomIn([0, width]),
    // Half of the falling particles start above the picture. Rising ones all start inside it: those from
    // outside would enter in one row.
    y: randomIn([vy > 0 ? -height : 0, height]),
    phase: randomIn([0, 2 * Math.PI]),
    spin: randomIn([-0.03, 0.03]),
    rot: randomIn([0, Math.PI]),
    vx: randomIn(start.vx ?? NONE),
    vy,
    size: size || randomIn(start.size),
    sway: randomIn(start.sway ?? NONE),
    twinkle: randomIn(start.twinkle ?? NONE),
    alpha: randomIn(start.alpha ?? NONE),
  }
}

export interface Look {
  scene: Scene
  accent?: Decoration
  /** Factor for the number of particles. */
  intensity: number
}

export function createParticles(
  { scene, accent, intensity }: Look,
  area: Pick<Moment, 'width' | 'height'>,
): WeatherParticle[] {
  const create = (kind: ParticleKind, color: string, count: number, size = 0) =>
    Array.from({ length: Math.round(count * intensity) }, () => createParticle(kind, color, size, area))
  return [
    ...WEATHER[scene].flatMap((row) => create(...row)),
    ...(accent && accent.kind !== 'sun' ? create(accent.kind, accent.color, accent.count, accent.size) : []),
  ]
}

export function drawParticles(
  context: CanvasRenderingContext2D,
  particles: WeatherParticle[],
  moment: Moment,
): void {
  for (const particle of particles) {
    const { move, draw } = KINDS[particle.kind]
    move(particle, moment)
    context.globalAlpha = particle.alpha
    context.fillStyle = particle.color
    context.strokeStyle = particle.color
    draw(context, particle, moment)
  }
  context.globalAlpha = 1
}
