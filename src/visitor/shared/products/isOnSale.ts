/*
 * Counts a SKU as on sale only with status 1 and stock above 0.
 */
import type { EcSku } from '@/core/records/ec/products'

export const isOnSale = ({ status, stock }: EcSku): boolean => status === 1 && stock > 0
