import type { Cents } from '@/core/lib/money'

/** How far a contract's fields were recognised from its file. */
export const RECOGNIZE_LEVELS = {
  FULL: '完整',
  PARTIAL: '部分',
  MANUAL: '手工',
  NONE: '未识别',
} as const

export type RecognizeLevel = keyof typeof RECOGNIZE_LEVELS

/** What is written in a contract; dates as "2027-01-31". */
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
  /** The four steps of acceptance. */
  nodeFirstCheck: string
  nodeHardware: string
  nodeOnline: string
  nodeFinalCheck: string
}

type Nullable<T> = { [K in keyof T]?: T[K] | null }

/** The stored electronic file and what recognition said about it; empty for one entered by hand. */
export interface ContractFile {
  objectKey: string
  fileName: string
  fileUrl: string
  fileSize: number | ''
  fileType: string
  recognizeLevel: string
  recognizeMsg: string
}

export interface ContractRecord
  extends Nullable<ContractTexts>, Nullable<ContractDates>, Nullable<ContractFile> {
  id: number
  tenantId?: number | null
  tenantName?: string | null
  scenicIdNo?: string | null
  amountYuan?: string | null
}

/** The file's part only goes with a new contract. */
export interface ContractWrite
  extends ContractTexts, Record<keyof ContractDates, string | null>, Partial<ContractFile> {
  id?: number
  tenantId: number | null
  amountCent: Cents | null
}

export interface Recognition {
  level?: string
  message?: string
  missedFields?: string[]
  fileType?: string
  textLength?: number
}

export interface ContractUploadReply {
  recognize: Recognition
  /** Recognised values by the names of the contract's fields, and `amountCent`. */
  draft?: Record<string, string | number | null>
  file?: { objectKey?: string; fileName?: string; url?: string; sizeByte?: number; ext?: string }
}

export interface ContractSummary {
  total?: number
  amountYuan?: string
  fullCount?: number
  manualCount?: number
}
