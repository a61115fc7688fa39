import { ecSkinApi } from '@/core/api/ec/appearance'
import { ecVisitorApi } from '@/core/api/ec/visitors'
import type { OfferedSkin, VisitorTheme } from '@/core/records/ec/appearance'
import { digitsOf, gradient } from '@/core/visitorApp/colours'
import { mixColor, shadesOf } from '@/core/visitorApp/shades'
import { BUILTIN_SKINS, type SkinStyle } from './skins'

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
