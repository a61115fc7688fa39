import { onScopeDispose } from 'vue'
import { storageGetRecords, storageSetJson } from '@/core/lib/storage'
import type { Id } from '@/core/records/common'

const CART_KEY = 'ec_cart'

/** The largest quantity that a visitor can choose. In the cart, a line can exceed it: `addToCart` adds up. */
export const MAX_QUANTITY = 99

/**
 * One line of the cart. The cart is stored on the device, not in an account. Name and price are those from
 * when the line was added, or the cart was last opened.
 */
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
  /** Whether the line is selected in the cart. Only the cart's screen sets it. */
  checked?: boolean
}

export const readVisitorCart = () => storageGetRecords<VisitorCartLine>(CART_KEY)

export function writeVisitorCart(lines: VisitorCartLine[]): void {
  storageSetJson(CART_KEY, lines)
}

/** Calls `onChange` when another tab changes the cart, until the screen is left. */
export function followCart(onChange: () => void): void {
  const onStorage = ({ key }: StorageEvent) => {
    if (key === CART_KEY) onChange()
  }
  window.addEventListener('storage', onStorage)
  onScopeDispose(() => window.removeEventListener('storage', onStorage))
}

/** The sum of all quantities. */
export const cartCount = (): number =>
  readVisitorCart().reduce((sum, { quantity }) => sum + (Number(quantity) || 0), 0)

export const isSameLine = (
  a: Pick<VisitorCartLine, 'productId' | 'skuId'>,
  b: Pick<VisitorCartLine, 'productId' | 'skuId'>,
): boolean => String(a.productId) === String(b.productId) && String(a.skuId) === String(b.skuId)

/** Adds a line, or raises the quantity if the cart already has the same SKU. */
export function addToCart(added: VisitorCartLine): void {
  const lines = readVisitorCart()
  const existing = lines.find((line) => isSameLine(line, added))
  if (existing) existing.quantity = (Number(existing.quantity) || 0) + added.quantity
  else lines.push(added)
  writeVisitorCart(lines)
}
