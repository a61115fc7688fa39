import type { Id } from './common'

/** How a ticket was checked. Services also send these codes in lower case. */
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

/** Checks a ticket at a gate. Only the fields of the chosen `method` are sent. */
export interface VerifyRequest {
  method: 'qrcode' | 'idcard' | 'card' | 'ticketNo' | 'phone'
  qrcode?: string
  /** The visitor's ID number. With "card": that of the family member who enters. */
  idNo?: string
  cardNo?: string
  ticketNo?: string
  phone?: string
  offline?: boolean
  deviceId?: Id
}

/** Green: the visitor may enter. Yellow: already used, or not decided yet. Red: refused. */
export const LIGHT_COLORS = ['green', 'yellow', 'red'] as const

export type LightColor = (typeof LIGHT_COLORS)[number]

/** Result of a check. Any field may be missing. */
export interface VerifyResult {
  valid?: boolean
  resultDesc?: string
  msg?: string
  lightColor?: LightColor
  ticketTypeDesc?: string
  /** Number of persons who may enter. */
  qty?: number
  /** Uses left on the ticket. */
  remain?: number | null
  holderName?: string
  bookDate?: string
  orderNo?: string
  voiceText?: string
}
