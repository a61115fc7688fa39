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
  /** Only for a new contract. */
  file?: ContractFile
}

interface ContractField {
  name: keyof (ContractTexts & ContractDates)
  label: string
  /** Only for text fields. Fields without it are dates. */
  placeholder?: string
  /** Marked if it was not recognised, until it is filled in. */
  marked?: boolean
}

/** Form fields in display order. The amount follows the signing date, and the remark comes last. */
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

const FIELD_NAMES = [...BEFORE_AMOUNT, ...AFTER_AMOUNT].map(({ name }) => name).concat('remark')
const DATE_FIELDS = [...BEFORE_AMOUNT, ...AFTER_AMOUNT].filter((field) => !field.placeholder)

export const formOf = (contract: Partial<ContractRecord> = {}): ContractForm => ({
  ...(Object.fromEntries(FIELD_NAMES.map((name) => [name, contract[name] ?? ''])) as unknown as ContractForm),
  tenantId: contract.tenantId ?? undefined,
  amountYuan: contract.amountYuan ? Number(contract.amountYuan) : undefined,
})

/** Trims the texts, because a contract is found by them after a lost response. */
export function writeOf({ tenantId, amountYuan, file, ...form }: ContractForm): Omit<ContractWrite, 'id'> {
  const texts = Object.fromEntries(FIELD_NAMES.map((name) => [name, form[name].trim()]))
  const dates = Object.fromEntries(DATE_FIELDS.map(({ name }) => [name, form[name] || null]))
  return {
    ...file,
    ...(texts as unknown as ContractTexts),
    ...(dates as Record<keyof ContractDates, string | null>),
    tenantId: tenantId ?? null,
    amountCent: amountYuan === undefined || amountYuan === null ? null : centsOf(amountYuan),
  }
}

/** Fills the form with the recognised values. They replace typed ones, but not a selected tenant. */
export function fillFrom(form: ContractForm, draft: ContractUploadReply['draft'] = {}): void {
  if (!form.tenantId && draft.tenantId) form.tenantId = Number(draft.tenantId)
  if (typeof draft.amountCent === 'number') form.amountYuan = draft.amountCent / 100
  for (const name of FIELD_NAMES) {
    const value = draft[name]
    if (value !== undefined && value !== null && value !== '') form[name] = String(value)
  }
}

/** Returns the names of the fields that were not recognised and are still empty. */
export function stillMissed(form: ContractForm, missed: readonly string[]): Set<string> {
  const values = new Map<string, unknown>(Object.entries({ ...form, amountCent: form.amountYuan }))
  return new Set(missed.filter((name) => (values.get(name) ?? '') === ''))
}

/** File fields of a new contract. `isRecognised` is false if the user didn't ask for the recognition. */
export const fileOf = (reply?: ContractUploadReply, isRecognised = true): ContractFile => ({
  objectKey: reply?.file?.objectKey ?? '',
  fileName: reply?.file?.fileName ?? '',
  fileUrl: reply?.file?.url ?? '',
  fileSize: reply?.file?.sizeByte ?? '',
  fileType: reply?.file?.ext ?? '',
  recognizeLevel: (isRecognised && reply?.recognize?.level) || 'MANUAL',
  recognizeMsg: (isRecognised && reply?.recognize?.message) || '',
})
