import { ecSkinApi } from '@/core/api/ec/appearance'
import { ecVisitorApi } from '@/core/api/ec/visitors'
import type { OfferedSkin, VisitorTheme } from '@/core/records/ec/appearance'
import { BUILTIN_SKINS, channels, digitsOf, gradient, type SkinStyle } from './skins'

export const fetchThemes = async () => themedSkins(await ecVisitorApi.themes())

export async function fetchOffered(): Promise<{ skins: Map<string, SkinStyle>; current: string }> {
  const rows = await ecSkinApi.list()
  return {
    skins: offeredSkins(rows),
    current: String(rows.find((row) => row.current)?.code ?? '').trim(),
  }
}

/** Moves a colour towards black (amount down to -1) or white (up to 1). */
export function mixColor(colour: string, amount: number): string {
  const digits = digitsOf(colour)
  if (!digits) return amount > 0 ? '#4aa88a' : '#1f5f4a'
  const target = amount < 0 ? 0 : 255
  const mixed = channels(digits).map((channel) => Math.round((target - channel) * Math.abs(amount) + channel))
  return '#' + mixed.map((channel) => channel.toString(16).padStart(2, '0')).join('')
}

/** A skin that the scenic area made itself, from its two colours. */
function makeCustomSkin({ code, name, primary, secondary, coverImage, bgImage }: OfferedSkin): SkinStyle {
  const colour = `#${digitsOf(primary) ?? '2E8B6F'}`
  const accent = `#${digitsOf(secondary) ?? 'A8D5BA'}`
  return {
    key: code,
    name: name || '自定义皮肤',
    emoji: '🎨',
    primary: colour,
    primaryDark: mixColor(colour, -0.38),
    accent,
    headerBg: gradient(
      160,
      `${mixColor(colour, -0.55)} 0%`,
      `${colour} 62%`,
      `${mixColor(colour, 0.18)} 100%`,
    ),
    bg: gradient(135, `${mixColor(colour, -0.5)} 0%`, `${colour} 50%`, `${accent} 100%`),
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
            primary: row.primary || builtIn.primary,
            accent: row.secondary || builtIn.accent,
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
