import { onScopeDispose } from 'vue'
import { storageGetRecords, storageSetJson } from '@/core/lib/storage'
import type { Id } from '@/core/records/common'

const CART_KEY = 'ec_cart'

/** How many of one thing can be bought at once. */
export const MOST_AT_ONCE = 99

/** One line of the cart, which this device keeps for whoever uses it. Name and price are those of the day it was added or last looked at. */
export interface VisitorCartLine {
  productId: Id
  skuId: Id
  name: string
  coverImage: string
  spec: string
  /** In yuan. */
  price: number
  categoryCode: string | null
  merchantId: Id | null
  merchantName: string
  quantity: number
  /** Written by the cart's screen alone. */
  checked?: boolean
}

export const readVisitorCart = () => storageGetRecords<VisitorCartLine>(CART_KEY)

export const writeVisitorCart = (lines: VisitorCartLine[]): void => void storageSetJson(CART_KEY, lines)

/** Until the screen is left, `changed` hears when another tab has changed the cart. */
export function followCart(changed: () => void): void {
  const hear = ({ key }: StorageEvent) => {
    if (key === CART_KEY) changed()
  }
  window.addEventListener('storage', hear)
  onScopeDispose(() => window.removeEventListener('storage', hear))
}

/** How many things lie in the cart. */
export const cartCount = (): number =>
  readVisitorCart().reduce((sum, { quantity }) => sum + (Number(quantity) || 0), 0)

export const isSameLine = (
  a: Pick<VisitorCartLine, 'productId' | 'skuId'>,
  b: Pick<VisitorCartLine, 'productId' | 'skuId'>,
): boolean => String(a.productId) === String(b.productId) && String(a.skuId) === String(b.skuId)

/** The same product and SKU once more only raises the quantity. */
export function addToCart(added: VisitorCartLine): void {
  const lines = readVisitorCart()
  const known = lines.find((line) => isSameLine(line, added))
  if (known) known.quantity = (Number(known.quantity) || 0) + added.quantity
  else lines.push(added)
  writeVisitorCart(lines)
}
