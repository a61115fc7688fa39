import { centsOf, type Yuan } from '@/core/lib/money'
import type {
  ContractDates,
  ContractFile,
  ContractRecord,
  ContractTexts,
  ContractUploadReply,
  ContractWrite,
} from '@/core/records/contracts'

export interface ContractForm extends ContractTexts, ContractDates {
  tenantId?: number
  amountYuan?: Yuan
  /** Goes with a new one. */
  file?: ContractFile
}

interface ContractField {
  name: keyof (ContractTexts & ContractDates)
  label: string
  /** A date has none. */
  placeholder?: string
  /** Marked as long as recognition missed it and nobody typed it. */
  marked?: boolean
}

/** The form's fields in pairs; the amount stands beside the signing date, and the remark follows. */
export const BEFORE_AMOUNT: ContractField[] = [
  { name: 'contractNo', label: '合同编号', placeholder: '如：HT-2027-001' },
  { name: 'projectName', label: '项目名称', placeholder: '合同 / 项目名称' },
  { name: 'partyA', label: '甲方单位', placeholder: '甲方（通常为景区方）' },
  { name: 'partyB', label: '乙方单位', placeholder: '乙方（通常为平台方）' },
  { name: 'partyAContact', label: '甲方负责人', placeholder: '姓名', marked: true },
  { name: 'partyAPhone', label: '甲方电话', placeholder: '手机号 / 座机', marked: true },
  { name: 'partyBContact', label: '乙方负责人', placeholder: '姓名', marked: true },
  { name: 'partyBPhone', label: '乙方电话', placeholder: '手机号 / 座机', marked: true },
  { name: 'signDate', label: '签订日期', marked: true },
]
export const AFTER_AMOUNT: ContractField[] = [
  { name: 'startDate', label: '项目开始', marked: true },
  { name: 'endDate', label: '项目结束', marked: true },
  { name: 'nodeFirstCheck', label: '初验节点', marked: true },
  { name: 'nodeHardware', label: '硬件到货节点', marked: true },
  { name: 'nodeOnline', label: '上线节点', marked: true },
  { name: 'nodeFinalCheck', label: '终验节点', marked: true },
]

const NAMES = [...BEFORE_AMOUNT, ...AFTER_AMOUNT].map(({ name }) => name).concat('remark')
const DATES = [...BEFORE_AMOUNT, ...AFTER_AMOUNT].filter((field) => !field.placeholder)

export const formOf = (contract: Partial<ContractRecord> = {}): ContractForm => ({
  ...(Object.fromEntries(NAMES.map((name) => [name, contract[name] ?? ''])) as unknown as ContractForm),
  tenantId: contract.tenantId ?? undefined,
  amountYuan: contract.amountYuan ? Number(contract.amountYuan) : undefined,
})

/** Texts go without blanks around them: a contract whose answer got lost is found by them again. */
export function writeOf({ tenantId, amountYuan, file, ...form }: ContractForm): Omit<ContractWrite, 'id'> {
  const texts = Object.fromEntries(NAMES.map((name) => [name, form[name].trim()]))
  const dates = Object.fromEntries(DATES.map(({ name }) => [name, form[name] || null]))
  return {
    ...file,
    ...(texts as unknown as ContractTexts),
    ...(dates as Record<keyof ContractDates, string | null>),
    tenantId: tenantId ?? null,
    amountCent: amountYuan === undefined || amountYuan === null ? null : centsOf(amountYuan),
  }
}

/** Takes over what was recognised, also where something was typed; what wasn't leaves the form as it is. */
export function fillFrom(form: ContractForm, draft: ContractUploadReply['draft'] = {}): void {
  if (!form.tenantId && draft.tenantId) form.tenantId = Number(draft.tenantId)
  if (typeof draft.amountCent === 'number') form.amountYuan = draft.amountCent / 100
  for (const name of NAMES) {
    const value = draft[name]
    if (value !== undefined && value !== null && value !== '') form[name] = String(value)
  }
}

/** Which of the missed fields are still empty. */
export function stillMissed(form: ContractForm, missed: readonly string[]): Set<string> {
  const values = new Map<string, unknown>(Object.entries({ ...form, amountCent: form.amountYuan }))
  return new Set(missed.filter((name) => (values.get(name) ?? '') === ''))
}

const BY_HAND: ContractFile = {
  objectKey: '',
  fileName: '',
  fileUrl: '',
  fileSize: '',
  fileType: '',
  recognizeLevel: 'MANUAL',
  recognizeMsg: '',
}

/** The file's part of a new contract: the stored file, and how its recognition went if it was asked for. */
export const fileOf = (reply?: ContractUploadReply, recognized = true): ContractFile => ({
  objectKey: reply?.file?.objectKey ?? '',
  fileName: reply?.file?.fileName ?? '',
  fileUrl: reply?.file?.url ?? '',
  fileSize: reply?.file?.sizeByte ?? '',
  fileType: reply?.file?.ext ?? '',
  recognizeLevel: (recognized && reply?.recognize?.level) || BY_HAND.recognizeLevel,
  recognizeMsg: (recognized && reply?.recognize?.message) || '',
})
