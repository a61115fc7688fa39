import type { EcProduct } from '@/core/records/ec/products'

/** The text below a product's name. */
export const productLine = ({ subtitle, categoryDesc }: EcProduct): string => subtitle || categoryDesc || '—'
