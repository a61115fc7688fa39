import type { Cents } from '@/core/lib/money'

/** How much of a contract was recognised in its file. */
export const RECOGNIZE_LEVELS = {
  FULL: '完整',
  PARTIAL: '部分',
  MANUAL: '手工',
  NONE: '未识别',
} as const

export type RecognizeLevel = keyof typeof RECOGNIZE_LEVELS

/** Text fields of a contract. Party A is usually the park, party B the platform. */
export interface ContractTexts {
  contractNo: string
  projectName: string
  partyA: string
  partyAContact: string
  partyAPhone: string
  partyB: string
  partyBContact: string
  partyBPhone: string
  remark: string
}

export interface ContractDates {
  signDate: string
  startDate: string
  endDate: string
  /** The four dates of acceptance: first check, arrival of the hardware, going live, final check. */
  nodeFirstCheck: string
  nodeHardware: string
  nodeOnline: string
  nodeFinalCheck: string
}

type Nullable<T> = { [K in keyof T]?: T[K] | null }

/** The stored file and the result of its recognition. Empty for a contract without a file. */
export interface ContractFile {
  objectKey: string
  fileName: string
  fileUrl: string
  /** In bytes. */
  fileSize: number | ''
  fileType: string
  /** A code of `RECOGNIZE_LEVELS`. */
  recognizeLevel: string
  recognizeMsg: string
}

export interface ContractRecord
  extends Nullable<ContractTexts>, Nullable<ContractDates>, Nullable<ContractFile> {
  id: number
  tenantId?: number | null
  tenantName?: string | null
  scenicIdNo?: string | null
  /** Like "120000.00". */
  amountYuan?: string | null
}

/** The fields of `ContractFile` are only sent for a new contract. */
export interface ContractWrite
  extends ContractTexts, Record<keyof ContractDates, string | null>, Partial<ContractFile> {
  id?: number
  tenantId: number | null
  amountCent: Cents | null
}

export interface Recognition {
  level?: string
  message?: string
  /** Names of the contract's fields that were not recognised. */
  missedFields?: string[]
  fileType?: string
  textLength?: number
}

export interface ContractUploadReply {
  recognize: Recognition
  /** Recognised values by field name, such as `contractNo` or `amountCent`. */
  draft?: Record<string, string | number | null>
  file?: { objectKey?: string; fileName?: string; url?: string; sizeByte?: number; ext?: string }
}

export interface ContractSummary {
  total?: number
  amountYuan?: string
  fullCount?: number
  manualCount?: number
}
