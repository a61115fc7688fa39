/*
 * Gives the label and tag type for the two status codes of a guide route.
 */
import type { StatusTable } from '@/core/ui/statusTable'

export const ROUTE_STATUS = {
  1: { text: '上架', type: 'success' },
  0: { text: '下架', type: 'info' },
} as const satisfies StatusTable
