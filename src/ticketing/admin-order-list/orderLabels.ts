/*
 * Holds the tag colours of the order and pay states, and turns a check method's code into text.
 */
import { NO_VALUE } from '@/core/lib/money'
import { CHECK_METHODS } from '@/core/records/checks'
import type { StatusTable } from '@/core/ui/statusTable'

/** Colours only, because the service sends the texts. */
export const STATUS_TAGS: StatusTable = {
  0: { type: 'warning' },
  1: { type: 'success' },
  2: { type: 'primary' },
  3: { type: 'info' },
  4: { type: 'danger' },
  5: { type: 'info' },
}

export const PAY_TAGS: StatusTable = { 1: { type: 'success' } }

/**
 * Codes match in upper case; an unknown one shows as given.
 */
export const checkMethodLabel = (code = ''): string => CHECK_METHODS[code.toUpperCase()] ?? (code || NO_VALUE)
