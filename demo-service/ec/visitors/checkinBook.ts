export const CHECKIN_POINTS = 5

const PREFIX = 'QD'

/** A day has one number in the ledger of points, so nobody checks in twice. */
export const checkinNo = (day: string): string => PREFIX + day

export const checkinDay = (bizNo: string): string | undefined =>
  bizNo.startsWith(PREFIX) ? bizNo.slice(PREFIX.length) : undefined
