import type { Id } from './common'

/** How a ticket was checked, by the code in capitals; other codes are shown as they come. */
export const CHECK_METHODS: Record<string, string> = {
  QR: '二维码',
  QRCODE: '二维码',
  IDCARD: '身份证',
  ID_CARD: '身份证',
  FACE: '人脸',
  IC: 'IC 卡',
  ICCARD: 'IC 卡',
  NFC: 'NFC',
  MANUAL: '手工放行',
  HAND: '手持机',
}

/** How a ticket is named at a gate; only the chosen method's fields are sent. */
export interface VerifyRequest {
  method: 'qrcode' | 'idcard' | 'card' | 'ticketNo' | 'phone'
  qrcode?: string
  /** With a member card: the member of a family card who enters. */
  idNo?: string
  cardNo?: string
  ticketNo?: string
  phone?: string
  offline?: boolean
  deviceId?: Id
}

/** Pass; used already or undecided; refused. */
export const LIGHT_COLORS = ['green', 'yellow', 'red'] as const

export type LightColor = (typeof LIGHT_COLORS)[number]

/** What the service decides about one check. Any field may be missing. */
export interface VerifyResult {
  valid?: boolean
  resultDesc?: string
  msg?: string
  lightColor?: LightColor
  ticketTypeDesc?: string
  /** Persons let in. */
  qty?: number
  /** Uses left on the ticket. */
  remain?: number | null
  holderName?: string
  bookDate?: string
  orderNo?: string
  voiceText?: string
}
