import { ecSkinApi } from '@/core/api/ec/appearance'
import { ecVisitorApi } from '@/core/api/ec/visitors'
import type { OfferedSkin, VisitorTheme } from '@/core/records/ec/appearance'
import { channels, digitsOf, gradient } from '@/core/visitorApp/colours'
import { mixColor, shadesOf } from '@/core/visitorApp/shades'
import { BUILTIN_SKINS, styleVariables, type SkinStyle } from './skins'

export const fetchThemedSkins = async () => themedSkins(await ecVisitorApi.themes())

export async function fetchOfferedSkins(): Promise<{ skins: Map<string, SkinStyle>; current: string }> {
  const rows = await ecSkinApi.list()
  return {
    skins: offeredSkins(rows),
    current: String(rows.find((row) => row.current)?.code ?? '').trim(),
  }
}

/** Adds a missing "#" to the service's colour. Returns `fallback` if the colour is missing or invalid. */
const colourOr = (fallback: string, colour: string | undefined) => {
  const digits = digitsOf(colour)
  return digits ? `#${digits}` : fallback
}

/** Brightness from 0 to 255 above which white text is hard to read. */
const MAX_BRIGHTNESS = 180

function isBright(colour: string): boolean {
  const [red = 0, green = 0, blue = 0] = channels(digitsOf(colour) ?? '')
  return red * 0.3 + green * 0.59 + blue * 0.11 > MAX_BRIGHTNESS
}

/** Style variables of text colours, each with the variable of its background. */
const TEXT_BACKGROUNDS = {
  '--ec-on-primary': '--ec-primary',
  '--ec-on-brand': '--ec-brand-bg',
  '--ec-on-bg': '--ec-header-bg',
  '--ec-comfort': '--ec-header-bg',
}

/**
 * Makes text dark where its background contains a bright main colour. The gradients of a built-in skin can
 * still be dark, so each background is checked.
 */
function keepReadable(skin: SkinStyle): void {
  if (!isBright(skin.primary)) return
  const variables = styleVariables(skin)
  const darkTexts = Object.entries(TEXT_BACKGROUNDS)
    .filter(([, background]) => variables[background]!.includes(skin.primary))
    .map(([text]) => [text, 'var(--ink)'])
  skin.extraVars = { ...Object.fromEntries(darkTexts), ...skin.extraVars }
}

/** Changes the colours and pictures of a built-in skin. Its gradients stay. */
const changeBuiltIn = (
  builtIn: SkinStyle,
  { name, primary, secondary, coverImage, bgImage }: OfferedSkin,
): SkinStyle => ({
  ...builtIn,
  name: name || builtIn.name,
  primary: colourOr(builtIn.primary, primary),
  accent: colourOr(builtIn.accent, secondary),
  coverImage: coverImage || '',
  bgImage: bgImage || '',
})

/** Creates a complete skin from the two colours of a custom one. */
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

/** The skins that visitors can choose, by code and in the service's order. */
export function offeredSkins(rows: OfferedSkin[]): Map<string, SkinStyle> {
  const skins = new Map<string, SkinStyle>()
  for (const row of rows) {
    const code = String(row.code ?? '').trim()
    if (!code) continue
    const builtIn = BUILTIN_SKINS.get(code)
    skins.set(code, builtIn ? changeBuiltIn(builtIn, row) : makeCustomSkin({ ...row, code }))
  }
  skins.forEach(keepReadable)
  return skins
}

/** The built-in skins, changed by the service's themes. */
export function themedSkins(rows: VisitorTheme[]): Map<string, SkinStyle> {
  const skins = new Map<string, SkinStyle>()
  for (const row of rows) {
    const code = String(row.themeCode ?? '').trim()
    const base = skins.get(code) ?? BUILTIN_SKINS.get(code)
    if (!base) continue
    const skin = { ...base }
    if (row.primaryColor) {
      skin.primary = row.primaryColor
      skin.iconBg = gradient(135, row.primaryColor, row.secondaryColor || row.primaryColor)
    }
    if (row.secondaryColor) skin.accent = row.secondaryColor
    if (row.fontFamily) skin.fontFamily = row.fontFamily
    if (row.themeName) skin.name = row.themeName.replace(/（默认）$/, '')
    const extraVars = objectIn(row.cssVarsJson)
    if (extraVars) {
      skin.extraVars = { ...base.extraVars, ...extraVars }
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
