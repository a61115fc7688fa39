/**
 * Describes a banner slide and lists the fixed slides of the home page in display order. The first
 * two take their colours from CSS variables and so follow the theme, while the others have fixed
 * gradients and rely on the default text colour.
 */
export interface BannerSlide {
  kind: 'ad' | 'notice'
  title: string
  sub: string
  /**
   * Free text for display, either a range of days or a phrase such as "每周五至周日".
   */
  date?: string
  /** A colour or gradient. */
  bg: string
  /** White if missing. */
  textColour?: string
  link?: string
}

const SCENIC_AREA = '澄湾岩汐国家地质公园'
const CAMPSITE = '望潮营地'
/**
 * Both notices lead to this category.
 */
const ACTIVITIES = '/ec/h5/category?code=ACTIVITY'

/** The slides of the home page's banner. */
export const HOME_BANNER_SLIDES: BannerSlide[] = [
  {
    kind: 'ad',
    title: SCENIC_AREA,
    sub: '成人票 ¥120 起 · 扫码入园',
    bg: 'var(--ec-brand-bg)',
    textColour: 'var(--ec-on-brand, #fff)',
    link: '/ec/h5/ticket',
  },
  {
    kind: 'notice',
    title: '金秋国风游园会',
    sub: '汉服巡游 · 非遗市集 · 国乐演奏',
    date: '10.18 - 10.26',
    bg: 'linear-gradient(120deg, var(--ec-primary-dark), var(--ec-primary))',
    textColour: 'var(--ec-on-primary, #fff)',
    link: ACTIVITIES,
  },
  {
    kind: 'ad',
    title: '汉服租赁 · 妆造旅拍',
    sub: '沉浸式打卡 · 押金可退',
    bg: 'linear-gradient(120deg, #16263f, #35598c)',
    link: '/ec/h5/hanfu',
  },
  {
    kind: 'notice',
    title: '星空露营音乐节预告',
    sub: `每晚 19:30 · ${CAMPSITE}`,
    date: '每周五至周日',
    bg: 'linear-gradient(120deg, #7a2a1e, #b4553c)',
    link: ACTIVITIES,
  },
]
