/** A skin that visitors can choose. */
export interface OfferedSkin {
  /** Code of a built-in skin, which this one restyles, or of a skin of the park. */
  code: string
  name: string
  /** Six hexadecimal digits, with or without "#"; like `secondary`. */
  primary: string
  secondary: string
  coverImage: string
  bgImage: string
  /** True for the default skin, used until the visitor chooses another one. */
  current: boolean
}

/** A skin as the office edits it. */
export interface Skin extends Omit<OfferedSkin, 'current'> {
  id: number
  sortOrder: number
  status: 0 | 1
  /** 1 if visitors can choose it. */
  cEndEnabled: 0 | 1
  /** 1 for a built-in skin. */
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

/** A theme of the visitor app. The office and the visitor app read different fields. */
export interface VisitorTheme {
  // For the office:
  id: number
  name: string
  primaryColor: string
  coverUrl: string
  applied: boolean
  /** Some services send `applied` under one of these names. */
  active?: boolean
  isApplied?: boolean

  // For the visitor app:
  /** Code of the built-in skin that the theme restyles. Only the theme in use has one. */
  themeCode?: string
  themeName?: string
  secondaryColor?: string
  fontFamily?: string
  /** CSS variables as JSON text, like {"--ec-radius":"4px"}. */
  cssVarsJson?: string
}

export type ThemeWrite = Pick<VisitorTheme, 'name' | 'primaryColor'> & { coverUrl?: string }

export const WELCOME_TEXT_TYPES = { WELCOME: '欢迎语', COMFORT: '舒适度播报', NOTICE: '公告通知' } as const
export type WelcomeTextType = keyof typeof WELCOME_TEXT_TYPES

/**
 * A text that runs at the top of the visitor app. The service replaces "{nickname}" by the visitor's name.
 */
export interface WelcomeText {
  id: number
  content: string
  type: WelcomeTextType
  typeDesc: string
  withNickname: boolean
  /** 1 if only signed-in visitors see it. */
  loginOnly: 0 | 1
  sortOrder: number
  status: 0 | 1
}

export type WelcomeTextWrite = Omit<WelcomeText, 'id' | 'typeDesc' | 'withNickname'>

export type MarqueeItem = Pick<WelcomeText, 'content' | 'type'>

/** How many modules the home page shows at once. The others appear when its second row is swiped. */
export const HOME_GRID_SIZE = 10

/** What a tap on a module opens. */
export const MODULE_JUMP_TYPES = {
  CATEGORY: '商品分类',
  PAGE: '前端页面',
  URL: '外链',
  NONE: '暂无',
} as const
export type ModuleJumpType = keyof typeof MODULE_JUMP_TYPES

export const MODULE_OWNER_TYPES = { PLATFORM: '平台自营', MERCHANT: '商家运营', BOTH: '平台+商家' } as const
export type ModuleOwnerType = keyof typeof MODULE_OWNER_TYPES

/** Who sets the prices of a module's products. */
export const PRICE_CONTROL_TYPES = { PLATFORM: '平台', MERCHANT: '商家' } as const

/** An entry of the visitor app's home page. */
export interface HomeModule {
  id: number
  moduleKey: string
  moduleName: string
  icon: string
  iconColor: string
  sortOrder: number
  jumpType: ModuleJumpType
  /** For "PAGE" a path of the visitor app, for "URL" an external address. */
  jumpTarget: string
  categoryCode: string
  ownerType: ModuleOwnerType
  priceControl: keyof typeof PRICE_CONTROL_TYPES
  remark: string
  /** 1 if visitors see it. */
  status: 0 | 1
}

/** Empty optional texts are left out. `status` is changed by `ecModuleApi.toggle`. */
export type HomeModuleWrite = Omit<
  HomeModule,
  'id' | 'moduleKey' | 'jumpTarget' | 'categoryCode' | 'remark' | 'status'
> &
  Partial<Pick<HomeModule, 'id' | 'moduleKey' | 'jumpTarget' | 'categoryCode' | 'remark'>>
