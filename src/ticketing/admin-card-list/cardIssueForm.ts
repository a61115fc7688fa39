import type { CardIssueRequest, CardSaleChannel, Relation } from '@/core/records/cards'

interface MemberRow {
  name: string
  idNo: string
  phone: string
  relation: Relation
}

export interface CardIssueForm {
  cardProductId?: number
  memberName: string
  memberPhone: string
  certNo: string
  saleChannel: CardSaleChannel
  channelId: string
  channelName: string
  remark: string
  /** Members who share the card, without the main holder. */
  family: MemberRow[]
}

export const newForm = (): CardIssueForm => ({
  memberName: '',
  memberPhone: '',
  certNo: '',
  saleChannel: 'window',
  channelId: '',
  channelName: '',
  remark: '',
  family: [],
})

/** Returns undefined if all required fields are filled in. */
export function missingFieldMessage(form: CardIssueForm): string | undefined {
  if (!form.cardProductId) return '请选择卡产品'
  if (!form.memberName.trim()) return '请填写持卡人姓名'
  if (!form.certNo.trim()) return '请填写身份证号码'
  return undefined
}

/** Converts a complete form into the request. `maxMembers` includes the main holder. */
export function requestOf(form: CardIssueForm, maxMembers: number): CardIssueRequest {
  const name = form.memberName.trim()
  const phone = form.memberPhone.trim()
  const idNo = form.certNo.trim()
  const certType = 'idcard'
  const family = form.family
    .map((row) => ({
      name: row.name.trim(),
      idNo: row.idNo.trim(),
      phone: row.phone.trim() || undefined,
      relation: row.relation,
    }))
    .filter((row) => row.name && row.idNo)
  const holder = { name, idNo, phone, certType, relation: 'SELF', primary: true } as const
  return {
    cardProductId: form.cardProductId!,
    issueMode: 'OFFLINE',
    memberName: name,
    memberPhone: phone,
    certNo: idNo,
    certType,
    saleChannel: form.saleChannel,
    channelId: form.channelId.trim() || undefined,
    channelName: form.channelName || undefined,
    remark: form.remark || undefined,
    members: maxMembers > 1 && family.length ? [holder, ...family] : undefined,
  }
}

/**
 * Returns a new idempotency key, such as "card-issue-1772348400000-k3x9qa". A request that is repeated with
 * the same key issues no second card.
 */
export function issueKey(): string {
  const randomCharacter = () => Math.floor(Math.random() * 36).toString(36)
  const suffix = Array.from({ length: 6 }, randomCharacter).join('')
  return `card-issue-${Date.now()}-${suffix}`
}
