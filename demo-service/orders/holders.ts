import type { OrderCert } from '../../src/core/records/orders'
import { CERT_TYPES } from '../../src/core/records/travellers'
import { oneOf, optional, text, type Fields } from '../core/input'

/** Nothing is required: kiosks send empty holders for some tickets, handhelds holders with only a phone number. */
export const holder: Fields<OrderCert> = {
  name: optional(text(40), ''),
  idNo: optional(text(40), ''),
  phone: optional(text(20)),
  certType: optional(oneOf([...Object.keys(CERT_TYPES), 'phone']), 'idcard'),
}
