export const CHECKIN_POINTS = 5

const PREFIX = 'QD'

/** One number per day: the ledger credits each number only once. */
export const checkinNo = (day: string): string => PREFIX + day

export const checkinDay = (bizNo: string): string | undefined =>
  bizNo.startsWith(PREFIX) ? bizNo.slice(PREFIX.length) : undefined
