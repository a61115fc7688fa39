/** How a scenic area sells on a date; a date without a setting of its own sells as COMMON. */
export const SALE_MODES = {
  COMMON: { name: '普通售票', perCertLimit: 3 },
  REALNAME: { name: '实名制预约', perCertLimit: 1 },
} as const

export type SaleMode = keyof typeof SALE_MODES

export interface SaleModeDay {
  date: string
  mode: SaleMode
  modeDesc: string
  /** Tickets that one certificate may buy for the date. */
  perCertLimit: number
  remark: string
  /** Whether the date has a setting of its own. */
  configured: boolean
}

/** Either single `dates`, or a range with both its ends. */
export interface SaleModeWrite {
  scenicId: number
  mode: SaleMode
  remark: string
  dates?: string[]
  from?: string
  to?: string
}
