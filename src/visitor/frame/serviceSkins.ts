import { ecSkinApi } from '@/core/api/ec/appearance'
import { ecVisitorApi } from '@/core/api/ec/visitors'
import type { OfferedSkin, VisitorTheme } from '@/core/records/ec/appearance'
import { channels, digitsOf, gradient } from '@/core/visitorApp/colours'
import { mixColor, shadesOf } from '@/core/visitorApp/shades'
import { BUILTIN_SKINS, styleVariables, type SkinStyle } from './skins'

export const fetchThemes = async () => themedSkins(await ecVisitorApi.themes())

export async function fetchOffered(): Promise<{ skins: Map<string, SkinStyle>; current: string }> {
  const rows = await ecSkinApi.list()
  return {
    skins: offeredSkins(rows),
    current: String(rows.find((row) => row.current)?.code ?? '').trim(),
  }
}

/** The service may leave out the "#", without which a style knows no colour. */
const colourOr = (usual: string, given: string | undefined) => {
  const digits = digitsOf(given)
  return digits ? `#${digits}` : usual
}

/** White words would fade on a brighter colour; those of the built-in skins are darker. */
const BRIGHTEST = 180

function isBright(colour: string): boolean {
  const [red = 0, green = 0, blue = 0] = channels(digitsOf(colour) ?? '')
  return red * 0.3 + green * 0.59 + blue * 0.11 > BRIGHTEST
}

/** Colours of words, each with the ground on which they stand. */
const WORDS_ON = {
  '--ec-on-primary': '--ec-primary',
  '--ec-on-brand': '--ec-brand-bg',
  '--ec-on-bg': '--ec-header-bg',
  '--ec-comfort': '--ec-header-bg',
}

/** Writes dark on a bright colour; a built-in skin may have one, and still its own dark gradients. */
function keepReadable(skin: SkinStyle): void {
  if (!isBright(skin.primary)) return
  const variables = styleVariables(skin)
  const dark = Object.entries(WORDS_ON)
    .filter(([, ground]) => variables[ground]!.includes(skin.primary))
    .map(([words]) => [words, 'var(--ink)'])
  skin.extraVars = { ...Object.fromEntries(dark), ...skin.extraVars }
}

/** A skin that the scenic area made itself, from its two colours. */
function makeCustomSkin({ code, name, primary, secondary, coverImage, bgImage }: OfferedSkin): SkinStyle {
  const colour = colourOr('#2E8B6F', primary)
  const accent = colourOr('#A8D5BA', secondary)
  return {
    key: code,
    name: name || '自定义皮肤',
    emoji: '🎨',
    primary: colour,
    accent,
    ...shadesOf(colour, accent),
    iconBg: gradient(135, colour, mixColor(colour, 0.22)),
    textOnBg: '#ffffff',
    radius: '14px',
    fontFamily: '"PingFang SC", "Microsoft YaHei", sans-serif',
    coverImage: coverImage || '',
    bgImage: bgImage || '',
  }
}

/** The skins that visitors are offered by their codes, in the service's order. */
export function offeredSkins(rows: OfferedSkin[]): Map<string, SkinStyle> {
  const skins = new Map<string, SkinStyle>()
  for (const row of rows) {
    const code = String(row.code ?? '').trim()
    if (!code) continue
    const builtIn = BUILTIN_SKINS.get(code)
    skins.set(
      code,
      builtIn
        ? {
            ...builtIn,
            name: row.name || builtIn.name,
            primary: colourOr(builtIn.primary, row.primary),
            accent: colourOr(builtIn.accent, row.secondary),
            coverImage: row.coverImage || '',
            bgImage: row.bgImage || '',
          }
        : makeCustomSkin({ ...row, code }),
    )
  }
  skins.forEach(keepReadable)
  return skins
}

/** The built-in skins as the service's themes restyle them. */
export function themedSkins(rows: VisitorTheme[]): Map<string, SkinStyle> {
  const skins = new Map<string, SkinStyle>()
  for (const row of rows) {
    const code = String(row.themeCode ?? '').trim()
    const before = skins.get(code) ?? BUILTIN_SKINS.get(code)
    if (!before) continue
    const skin = { ...before }
    if (row.primaryColor) {
      skin.primary = row.primaryColor
      skin.iconBg = gradient(135, row.primaryColor, row.secondaryColor || row.primaryColor)
    }
    if (row.secondaryColor) skin.accent = row.secondaryColor
    if (row.fontFamily) skin.fontFamily = row.fontFamily
    if (row.themeName) skin.name = row.themeName.replace(/（默认）$/, '')
    const extraVars = objectIn(row.cssVarsJson)
    if (extraVars) {
      skin.extraVars = { ...before.extraVars, ...extraVars }
      if ('--ec-radius' in extraVars) skin.radius = String(extraVars['--ec-radius'])
    }
    skins.set(code, skin)
  }
  skins.forEach(keepReadable)
  return skins
}

function objectIn(json: string | undefined): Record<string, unknown> | undefined {
  try {
    const value: unknown = JSON.parse(json || 'null')
    return value && typeof value === 'object' && !Array.isArray(value)
      ? (value as Record<string, unknown>)
      : undefined
  } catch {
    return undefined
  }
}
