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
  /** Who shares the card with its main holder. */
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

/** What is still missing, as the sentence that asks for it. */
export function missingIn(form: CardIssueForm): string | undefined {
  if (!form.cardProductId) return '请选择卡产品'
  if (!form.memberName.trim()) return '请填写持卡人姓名'
  if (!form.certNo.trim()) return '请填写身份证号码'
  return undefined
}

/** The order for a complete form; `maxMembers` counts the main holder as well. */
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

/** Names one press of the button, so that the service issues no second card for it: "card-issue-1772348400000-k3x9qa". */
export const issueKey = (): string =>
  `card-issue-${Date.now()}-${Array.from({ length: 6 }, () => Math.floor(Math.random() * 36).toString(36)).join('')}`
