import { storageGetJson } from '@/core/lib/storage'

const CART_KEY = 'ec_cart'

/** How many things lie in the cart that this device keeps. */
export function cartCount(): number {
  const lines = storageGetJson<unknown>(CART_KEY)
  if (!Array.isArray(lines)) return 0
  return lines.reduce((sum: number, line) => sum + (Number(line?.quantity) || 0), 0)
}
