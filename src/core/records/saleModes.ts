/** How tickets are sold on a date. Dates without a setting use "COMMON". */
export const SALE_MODES = {
  COMMON: { name: '普通售票', perCertLimit: 3 },
  REALNAME: { name: '实名制预约', perCertLimit: 1 },
} as const

export type SaleMode = keyof typeof SALE_MODES

export interface SaleModeDay {
  date: string
  mode: SaleMode
  modeDesc: string
  /** How many tickets one ID number may buy for the date. */
  perCertLimit: number
  remark: string
  /** False if the date has no setting of its own. */
  configured: boolean
}

/** Either for single `dates`, or for all days from `from` to `to`. */
export interface SaleModeWrite {
  scenicId: number
  mode: SaleMode
  remark: string
  dates?: string[]
  from?: string
  to?: string
}
