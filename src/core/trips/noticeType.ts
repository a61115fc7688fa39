import { noticeLevel } from '@/core/records/ec/trips'

const TYPES = { HIGH: 'danger', MID: 'warning', LOW: 'info' } as const

/** The colour of a reminder's level. */
export const noticeType = (code: string | null | undefined) => TYPES[noticeLevel(code)]
