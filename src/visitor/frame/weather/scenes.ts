/** Three colours of the sky, from top to bottom. */
export type Palette = [string, string, string]

export type Scene = 'sunny' | 'cloudy' | 'rain' | 'snow' | 'mist' | 'thunder'

export const SCENE_PALETTES: Record<Scene, Palette> = {
  rain: ['#e8f1f8', '#a9c2d6', '#6d8ba6'],
  snow: ['#f6fafd', '#d6e3ec', '#a8bac9'],
  mist: ['#f1f4f6', '#cfd8de', '#a6b2bb'],
  sunny: ['#fff8e8', '#ffdfa8', '#f0b866'],
  cloudy: ['#f2f5f8', '#cdd8e2', '#9fb0c0'],
  thunder: ['#e6ebf3', '#9fabc2', '#5f6c85'],
}

const CODES: Array<[Scene, number[]]> = [
  ['sunny', [0, 1]],
  ['mist', [45, 48]],
  ['rain', [51, 53, 55, 56, 57, 61, 63, 65, 66, 67, 80, 81, 82]],
  ['snow', [71, 73, 75, 77, 85, 86]],
  ['thunder', [95, 96, 99]],
]

/** The scene for a weather code. Sunny if there is no code yet. */
export function sceneOfCode(code?: number | string | null): Scene {
  const number = Number(code)
  if (Number.isNaN(number)) return 'sunny'
  return CODES.find(([, codes]) => codes.includes(number))?.[0] ?? 'cloudy'
}
