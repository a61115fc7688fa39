import { rgbaOf } from '../skins'
import type { Scene } from './scenes'

type ParticleKind =
  'rain' | 'snow' | 'petal' | 'leaf' | 'spark' | 'dew' | 'frost' | 'heat' | 'mist' | 'thunder'

/** What a season adds to the weather. A "sun" has no particles: the sky glows in its colour. */
export interface Decoration {
  kind: ParticleKind | 'sun'
  color: string
  count: number
  /** The length of a rain streak, else a radius. */
  size: number
}

/** One frame of a scene. */
export interface Moment {
  width: number
  height: number
  /** Milliseconds since the scene began. */
  elapsed: number
  /** Sixtieths of a second since the frame before. */
  steps: number
}

interface WeatherParticle {
  kind: ParticleKind
  color: string
  x: number
  y: number
  phase: number
  spin: number
  rot: number
  vx: number
  vy: number
  /** A streak's length, else a radius. */
  size: number
  sway: number
  twinkle: number
  alpha: number
}

type Range = [from: number, to: number]
type Born = Record<'vy' | 'size', Range> & Partial<Record<'vx' | 'sway' | 'twinkle' | 'alpha', Range>>
type Move = (particle: WeatherParticle, moment: Moment) => void
type Draw = (context: CanvasRenderingContext2D, particle: WeatherParticle, moment: Moment) => void

export const between = ([from, to]: Range): number => from + Math.random() * (to - from)

const fall =
  (swayMs: number, margin: number, above: Range): Move =>
  (particle, { width, height, elapsed, steps }) => {
    particle.y += particle.vy * steps
    particle.x += Math.sin(elapsed / swayMs + particle.phase) * particle.sway * steps
    if (particle.y <= height + margin) return
    particle.y = between(above)
    particle.x = between([0, width])
  }

const sail = fall(800, 16, [-50, -10])
const flutter: Move = (particle, moment) => {
  sail(particle, moment)
  particle.rot += particle.spin * moment.steps
}

const rise =
  (above: number, below: number): Move =>
  (particle, { width, height, steps }) => {
    particle.y += particle.vy * steps
    if (particle.y >= -above) return
    particle.y = height + below
    particle.x = between([0, width])
  }

function disc(context: CanvasRenderingContext2D, x: number, y: number, radius: number) {
  context.beginPath()
  context.arc(x, y, radius, 0, 2 * Math.PI)
  context.fill()
}

const drawDisc: Draw = (context, { x, y, size }) => disc(context, x, y, size)

const drawEllipse =
  (flatness: number): Draw =>
  (context, { x, y, size, rot }) => {
    context.beginPath()
    context.ellipse(x, y, size, size * flatness, rot, 0, 2 * Math.PI)
    context.fill()
  }

/** From 0 to 1 and back. */
const glint = ({ twinkle, phase }: WeatherParticle, { elapsed }: Moment) =>
  Math.abs(Math.sin((elapsed * twinkle) / 100 + phase))

const drawSpark: Draw = (context, particle, moment) => {
  context.globalAlpha = particle.alpha * (0.25 + 0.75 * glint(particle, moment))
  drawDisc(context, particle, moment)
}

const drawDew: Draw = (context, particle, moment) => {
  const { x, y, size } = particle
  context.globalAlpha = 0.35 + 0.5 * glint(particle, moment)
  disc(context, x, y, size)
  context.globalAlpha = 0.85
  context.fillStyle = '#fff'
  disc(context, x - 0.3 * size, y - 0.3 * size, 0.35 * size)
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
  // The light is flattened with the shape, which would have hard edges otherwise.
  context.scale(1, 0.34)
  context.fillStyle = fog
  disc(context, 0, 0, size)
  context.restore()
}

const fallStraight: Move = (particle, { width, height, steps }) => {
  particle.y += particle.vy * steps
  particle.x += particle.vx * steps
  if (particle.x < -40) particle.x = width + 20
  if (particle.y <= height + 20) return
  particle.y = between([-60, -10])
  particle.x = between([-40, width])
}

const drift: Move = (particle, { width, steps }) => {
  particle.x += particle.vx * steps
  if (particle.x > width + particle.size) particle.x = -particle.size
}

const sink: Move = (particle, { height, steps }) => {
  particle.y += particle.vy * steps
  if (particle.y > height) particle.y = -10
}

const KINDS: Record<ParticleKind, { born: Born; move: Move; draw: Draw }> = {
  rain: {
    born: { vy: [9, 15], vx: [-1.6, -0.8], size: [11, 18], alpha: [0.35, 0.7] },
    move: fallStraight,
    draw: drawStreak,
  },
  snow: {
    born: { vy: [0.7, 1.9], size: [1.6, 3.4], sway: [0.4, 1.3], alpha: [0.55, 0.95] },
    move: fall(700, 12, [-40, -8]),
    draw: drawDisc,
  },
  frost: {
    born: { vy: [0.25, 0.8], size: [3, 6], sway: [0.3, 0.9], alpha: [0.5, 0.9] },
    move: fall(700, 12, [-40, -8]),
    draw: drawStar,
  },
  petal: {
    born: { vy: [0.8, 1.8], size: [5, 9], sway: [0.8, 1.8], alpha: [0.6, 0.9] },
    move: flutter,
    draw: drawEllipse(0.62),
  },
  leaf: {
    born: { vy: [1, 2.2], size: [6, 11], sway: [1, 2.2], alpha: [0.55, 0.85] },
    move: flutter,
    draw: drawEllipse(0.42),
  },
  spark: {
    born: { vy: [-0.35, -0.1], size: [2, 4.5], twinkle: [0.02, 0.06], alpha: [0.35, 0.8] },
    move: rise(12, 12),
    draw: drawSpark,
  },
  dew: {
    born: { vy: [-0.25, -0.05], size: [2, 4], twinkle: [0.01, 0.03] },
    move: rise(12, 12),
    draw: drawDew,
  },
  heat: {
    born: { vy: [-0.4, -0.15], size: [26, 54], alpha: [0.06, 0.14] },
    move: rise(60, 40),
    draw: drawShimmer,
  },
  mist: {
    born: { vy: [0, 0], vx: [0.15, 0.45], size: [90, 190], alpha: [0.1, 0.22] },
    move: drift,
    draw: drawFog,
  },
  thunder: {
    born: { vy: [0.5, 1.2], size: [3, 3], alpha: [0.6, 0.6] },
    move: sink,
    draw: drawDisc,
  },
}

/** What the weather itself brings; the sizes are left to chance. */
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
  const { born } = KINDS[kind]
  const vy = between(born.vy)
  return {
    kind,
    color,
    x: between([0, width]),
    // Half of what falls is still to come. Of what rises, that half would start in a row at the foot.
    y: between([vy > 0 ? -height : 0, height]),
    phase: between([0, 2 * Math.PI]),
    spin: between([-0.03, 0.03]),
    rot: between([0, Math.PI]),
    vx: between(born.vx ?? NONE),
    vy,
    size: size || between(born.size),
    sway: between(born.sway ?? NONE),
    twinkle: between(born.twinkle ?? NONE),
    alpha: between(born.alpha ?? NONE),
  }
}

export interface Look {
  scene: Scene
  accent?: Decoration
  /** A factor on how many there are. */
  intensity: number
}

export function createParticles(
  { scene, accent, intensity }: Look,
  area: Pick<Moment, 'width' | 'height'>,
): WeatherParticle[] {
  const some = (kind: ParticleKind, color: string, count: number, size = 0) =>
    Array.from({ length: Math.round(count * intensity) }, () => createParticle(kind, color, size, area))
  return [
    ...WEATHER[scene].flatMap((own) => some(...own)),
    ...(accent && accent.kind !== 'sun' ? some(accent.kind, accent.color, accent.count, accent.size) : []),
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
    context.fillStyle = context.strokeStyle = particle.color
    draw(context, particle, moment)
  }
  context.globalAlpha = 1
}
