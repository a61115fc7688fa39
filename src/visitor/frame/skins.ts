import { cssUrl } from '@/core/lib/link'
import { channels, DEFAULT_HEADER, digitsOf, gradient } from '@/core/visitorApp/colours'

export interface SkinStyle {
  key: string
  name: string
  /** Shown on the skin's card if it has no cover picture. */
  emoji: string
  primary: string
  primaryDark: string
  accent: string
  headerBg: string
  bg: string
  iconBg: string
  textOnBg: string
  radius: string
  fontFamily: string
  coverImage: string
  bgImage: string
  /** Further style variables from a theme. */
  extraVars?: Record<string, unknown>
}

const NATURE: SkinStyle = {
  key: 'NATURE',
  name: '自然风光',
  emoji: '🏞️',
  primary: '#2E8B6F',
  primaryDark: '#1F5F4A',
  accent: '#A8D5BA',
  headerBg: DEFAULT_HEADER,
  bg: gradient(135, '#123E31 0%', '#2E8B6F 50%', '#A8D5BA 100%'),
  iconBg: gradient(135, '#2E8B6F', '#3FA981'),
  textOnBg: '#ffffff',
  radius: '14px',
  fontFamily: '"Source Han Serif SC", "Noto Serif SC", serif',
  coverImage: '',
  bgImage: '',
}

export const BUILTIN_SKINS: ReadonlyMap<string, SkinStyle> = new Map(
  [
    NATURE,
    {
      ...NATURE,
      key: 'GUOCHAO_V2',
      name: '国潮风',
      emoji: '🏮',
      primary: '#C23A2B',
      primaryDark: '#8E2A1F',
      accent: '#1E3A5F',
      headerBg: gradient(160, '#3B120C 0%', '#C23A2B 62%', '#E0604C 100%'),
      bg: gradient(135, '#3B120C 0%', '#C23A2B 50%', '#1E3A5F 100%'),
      iconBg: gradient(135, '#C23A2B', '#E0604C'),
      textOnBg: '#FFF4EC',
      radius: '8px',
      fontFamily: '"Calligraphy SC", STKaiti, serif',
    },
    {
      ...NATURE,
      key: 'CARTOON',
      name: '亲子卡通',
      emoji: '🎈',
      primary: '#FF9F43',
      primaryDark: '#E07C1B',
      accent: '#54A0FF',
      headerBg: gradient(160, '#FF7A1A 0%', '#FF9F43 60%', '#FFC46B 100%'),
      bg: gradient(135, '#FF9F43 0%', '#FFC46B 45%', '#54A0FF 100%'),
      iconBg: gradient(135, '#FF9F43', '#FFC46B'),
      textOnBg: '#FFFFFF',
      radius: '22px',
      fontFamily: '"Yuanti SC", "HanziPen SC", sans-serif',
    },
  ].map((skin) => [skin.key, skin]),
)

/** Old codes that may still be stored on devices. */
const SKIN_ALIASES: ReadonlyMap<string, string> = new Map([
  ['GUOCHAO', 'GUOCHAO_V2'],
  ['SHANSHUI', 'NATURE'],
  ['GUCHENG', 'GUOCHAO_V2'],
  ['MUSEUM', 'NATURE'],
])

/** Replaces an old code by the current one. Any other code stays the same. */
export const currentCode = (code: string): string => SKIN_ALIASES.get(code) ?? code

/** Adds an opacity to a colour. The default skin's main colour replaces an invalid one. */
export const rgbaOf = (colour: string, alpha: number): string =>
  `rgba(${channels(digitsOf(colour) ?? digitsOf(NATURE.primary)!).join(',')},${alpha})`

/** The style variables that all screens use. A theme can add variables, but no other styles. */
export function styleVariables(skin: SkinStyle): Record<string, string> {
  const variables: Record<string, string> = {
    '--ec-primary': skin.primary,
    '--ec-primary-dark': skin.primaryDark || skin.primary,
    '--ec-primary-50': rgbaOf(skin.primary, 0.08),
    '--ec-primary-100': rgbaOf(skin.primary, 0.16),
    '--ec-accent': skin.accent,
    '--ec-accent-50': rgbaOf(skin.accent, 0.18),
    '--ec-header-bg': skin.headerBg,
    '--ec-brand-bg': skin.bg,
    '--ec-radius': skin.radius,
    '--ec-font': skin.fontFamily,
    '--ec-on-bg': skin.textOnBg,
    '--ec-skin-bg': cssUrl(skin.bgImage),
  }
  for (const [name, value] of Object.entries(skin.extraVars ?? {})) {
    if (name.startsWith('--') && ['string', 'number'].includes(typeof value)) variables[name] = String(value)
  }
  return variables
}
