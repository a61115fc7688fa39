/** A product module that a tenant subscribes to, with the calls that are closed while it is stopped. */
export interface ProductModule {
  /**
   * Tenants and subscriptions refer to a module by this code, compared exactly.
   */
  code: string
  name: string
  /** The price for a year. */
  unitPriceCent: number
  /**
   * Absent for a module without calls to close, such as hotel. moduleOfCall then never returns it.
   */
  calls?: RegExp
}

/**
 * The last group ends the match at a whole path segment: 'card' covers /api/v1/card and
 * /api/v1/card/7, but not /api/v1/cards. The paths go into the pattern unescaped.
 */
const callsUnder = (...paths: string[]) => new RegExp(`^/api/v1/(${paths.join('|')})(/|$)`)

/**
 * Prices are in cents, so 3_680_000 is 36800.00 yuan. Subscriptions are billed from this list.
 */
export const productModules: readonly ProductModule[] = [
  {
    code: 'ticket',
    name: '智慧票务',
    unitPriceCent: 3_680_000,
    calls: callsUnder(
      'ticket-type',
      'stock',
      'order',
      'refund',
      'check',
      'shift',
      'schedule',
      'card',
      'sale-mode',
      'channel',
      'reserve',
      'agency',
      'ota',
      'team',
      'annual',
      'ec/ticket',
    ),
  },
  {
    code: 'ecommerce',
    name: '电商平台',
    unitPriceCent: 2_980_000,
    calls: callsUnder(
      'ec/product',
      'ec/sku',
      'ec/order',
      'ec/pay',
      'ec/refund',
      'ec/logistics',
      'ec/merchant',
      'ec/admin/product',
      'ec/coupon',
    ),
  },
  { code: 'app', name: '预约服务', unitPriceCent: 680_000, calls: callsUnder('ec/appointment') },
  { code: 'theater', name: '影剧院', unitPriceCent: 980_000, calls: callsUnder('ec/show') },
  { code: 'traffic', name: '景区交通', unitPriceCent: 680_000, calls: callsUnder('ec/transit') },
  { code: 'hotel', name: '酒店民宿', unitPriceCent: 780_000 },
  { code: 'consume', name: '餐饮消费', unitPriceCent: 420_000 },
  { code: 'specialty', name: '特产零售', unitPriceCent: 420_000 },
  { code: 'hanfu', name: '汉服租赁', unitPriceCent: 480_000, calls: callsUnder('ec/hanfu') },
  { code: 'cockpit', name: '领导驾驶舱', unitPriceCent: 880_000, calls: callsUnder('cockpit') },
  { code: 'marketing', name: '分销推广', unitPriceCent: 580_000, calls: callsUnder('ec/distribution') },
  { code: 'ai_nearby', name: '周边商家采集', unitPriceCent: 360_000, calls: callsUnder('ec/ai/nearby') },
]

/**
 * The names come in catalogue order, whatever the order of the codes. Unknown codes are dropped
 * and repeated ones count once.
 */
export const moduleNames = (codes: readonly string[]): string[] =>
  productModules.filter(({ code }) => codes.includes(code)).map(({ name }) => name)

/**
 * The first match wins, so the patterns of two modules shouldn't overlap.
 */
export const moduleOfCall = (path: string): ProductModule | undefined =>
  productModules.find(({ calls }) => calls?.test(path))
