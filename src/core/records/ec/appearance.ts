/** A skin as visitors are offered it. */
export interface OfferedSkin {
  /** A built-in code restyles that skin; any other is a skin of the scenic area's own. */
  code: string
  name: string
  /** Colours as six hexadecimal digits, with or without "#". */
  primary: string
  secondary: string
  coverImage: string
  bgImage: string
  /** The one in use as long as the visitor has picked none. */
  current: boolean
}

/** The same skin as the commerce console keeps it. */
export interface Skin extends Omit<OfferedSkin, 'current'> {
  id: number
  sortOrder: number
  status: 0 | 1
  /** Whether visitors are offered it. */
  cEndEnabled: 0 | 1
  isSpec: 0 | 1
  skinSource: SkinSource
  skinSourceDesc: string
  remark: string
}

export type SkinWrite = Pick<
  Skin,
  'name' | 'primary' | 'secondary' | 'sortOrder' | 'status' | 'cEndEnabled' | 'remark'
>

export const SKIN_SOURCES = { SPEC: '规范内置', CUSTOM: '后台上传' } as const
export type SkinSource = keyof typeof SKIN_SOURCES

/** One record with two readers: the commerce console, and the visitor app from `themeCode` on. */
export interface VisitorTheme {
  id: number
  name: string
  primaryColor: string
  coverUrl: string
  applied: boolean
  /** Older names for the same. */
  active?: boolean
  isApplied?: boolean
  /** The built-in skin that this theme restyles; only a theme in use has one. */
  themeCode?: string
  themeName?: string
  secondaryColor?: string
  fontFamily?: string
  /** A JSON object of style variables. */
  cssVarsJson?: string
}

export type ThemeWrite = Pick<VisitorTheme, 'name' | 'primaryColor'> & { coverUrl?: string }

export const WELCOME_TEXT_TYPES = { WELCOME: '欢迎语', COMFORT: '舒适度播报', NOTICE: '公告通知' } as const
export type WelcomeTextType = keyof typeof WELCOME_TEXT_TYPES

/** A text of the strip above the visitor app. "{nickname}" in it stands for the visitor's user name. */
export interface WelcomeText {
  id: number
  content: string
  type: WelcomeTextType
  typeDesc: string
  withNickname: boolean
  loginOnly: 0 | 1
  sortOrder: number
  status: 0 | 1
}

export type WelcomeTextWrite = Omit<WelcomeText, 'id' | 'typeDesc' | 'withNickname'>

export type MarqueeItem = Pick<WelcomeText, 'content' | 'type'>

/** So many modules lead on the home page. */
export const HOME_GRID_SIZE = 10

/** What a tap on a module does. */
export const MODULE_JUMP_TYPES = {
  CATEGORY: '商品分类',
  PAGE: '前端页面',
  URL: '外链',
  NONE: '暂无',
} as const
export type ModuleJumpType = keyof typeof MODULE_JUMP_TYPES

export const MODULE_OWNER_TYPES = { PLATFORM: '平台自营', MERCHANT: '商家运营', BOTH: '平台+商家' } as const
export type ModuleOwnerType = keyof typeof MODULE_OWNER_TYPES

/** Who sets the prices behind a module. */
export const PRICE_CONTROL_TYPES = { PLATFORM: '平台', MERCHANT: '商家' } as const

/** A service on the visitor app's home page. */
export interface HomeModule {
  id: number
  moduleKey: string
  moduleName: string
  icon: string
  iconColor: string
  sortOrder: number
  jumpType: ModuleJumpType
  /** A path of the visitor app, or an outside address. */
  jumpTarget: string
  categoryCode: string
  ownerType: ModuleOwnerType
  priceControl: keyof typeof PRICE_CONTROL_TYPES
  remark: string
  status: 0 | 1
}

/** Optional texts are left out when they are empty. Whether it is listed is changed by a call of its own. */
export type HomeModuleWrite = Omit<
  HomeModule,
  'id' | 'moduleKey' | 'jumpTarget' | 'categoryCode' | 'remark' | 'status'
> &
  Partial<Pick<HomeModule, 'id' | 'moduleKey' | 'jumpTarget' | 'categoryCode' | 'remark'>>
