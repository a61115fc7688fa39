import type { Figure } from '@/core/lib/money'
import type { SectionProduct } from '@/core/records/ec/products'

/** A product as the dialog edits it. What it doesn't show travels along unchanged: saving replaces the record. */
export interface SectionForm extends Omit<SectionProduct, 'id' | 'lng' | 'lat' | 'merchantId'> {
  /** Empty for a new product. */
  id: string
  longitude: string
  latitude: string
  merchantId: string
}

const BLANK: SectionForm = {
  id: '',
  categoryCode: '',
  productName: '',
  subtitle: '',
  brief: '',
  notice: '',
  coverImage: '',
  detailContent: '',
  address: '',
  longitude: '',
  latitude: '',
  contactPhone: '',
  merchantId: '',
  sortOrder: 0,
  status: 0,
}

const textOf = (value: Figure) => String(value ?? '')

export const newForm = (categoryCode?: string): SectionForm => ({ ...BLANK, categoryCode })

export const formOf = (product: SectionProduct): SectionForm => ({
  ...BLANK,
  ...product,
  id: String(product.id),
  longitude: textOf(product.lng),
  latitude: textOf(product.lat),
  merchantId: textOf(product.merchantId),
})

/** The merchant's number, or nothing for the park itself. */
export const MERCHANT_PATTERN = /^\s*\d*\s*$/

export const writeOf = ({ id, ...fields }: SectionForm) => (id ? { id, ...fields } : fields)
