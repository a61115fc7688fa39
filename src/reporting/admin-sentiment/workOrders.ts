/*
 * Holds the rules for the status of a work order, and converts between an order and the form that
 * handles it. First handlingOf fills the form, turning the status 0 into 1, and then updateOf
 * turns the edited values into the update.
 */
import { withoutEmptyFields } from '@/core/lib/query'
import {
  SENTIMENT_DEPARTMENTS,
  SENTIMENT_WORK_STATUS,
  type SentimentWorkOrder,
  type SentimentWorkStatus,
  type SentimentWorkUpdate,
} from '@/core/records/sentiment'
import type { StatusTable } from '@/core/ui/statusTable'

export const WORK_STATUS_TAGS = {
  0: { text: SENTIMENT_WORK_STATUS[0], type: 'danger' },
  1: { text: SENTIMENT_WORK_STATUS[1], type: 'warning' },
  2: { text: SENTIMENT_WORK_STATUS[2], type: 'success' },
  3: { text: SENTIMENT_WORK_STATUS[3], type: 'danger' },
} as const satisfies StatusTable

/** Statuses that can be selected. A handled order can't return to the status 0. */
export const HANDLING_STATUSES = [1, 2, 3] as const satisfies SentimentWorkStatus[]

/**
 * The whitespace rule rejects a department of blanks, which updateOf would trim to an empty
 * string.
 */
export const NEEDS_DEPARTMENT = {
  dept: { required: true, whitespace: true, message: '请选择或输入责任部门', trigger: 'change' },
}

/** Initial form values of the handling dialog. */
export const handlingOf = ({ dept, status, reply }: SentimentWorkOrder) => ({
  dept: dept || (SENTIMENT_DEPARTMENTS[0] as string),
  status: status || (1 as SentimentWorkStatus),
  reply: reply ?? '',
})

/**
 * An empty reply is missing from the update instead of being an empty string.
 */
export const updateOf = ({ dept, status, reply }: ReturnType<typeof handlingOf>): SentimentWorkUpdate => ({
  dept: dept.trim(),
  status,
  ...withoutEmptyFields({ reply }),
})

export const isOpen = ({ status }: SentimentWorkOrder): boolean => status === 0 || status === 1
