export const STATUS = { open: 0, paid: 1, verified: 2, partlyRefunded: 3, refunded: 4, cancelled: 5 } as const

const LETTERS: Record<string, string> = { window: 'W', self: 'M', self_kiosk: 'Z', handheld: 'H', dist: 'D' }

/** The letter with which a channel's order numbers begin. */
export const orderLetter = (channel: string): string => LETTERS[channel] ?? 'T'
