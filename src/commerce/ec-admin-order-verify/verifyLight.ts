import type { EcVerifyResult } from '@/core/records/ec/orders'

const LIGHT_PATTERNS = [
  ['red', /red|danger|fail/i],
  ['amber', /amber|yellow|warn/i],
] as const

/** Returns the light to show. A refusal without a colour is red. */
export function lightOf({ lightColor, valid }: EcVerifyResult): 'red' | 'amber' | 'green' {
  if (!lightColor) return valid ? 'green' : 'red'
  return LIGHT_PATTERNS.find(([, pattern]) => pattern.test(lightColor))?.[0] ?? 'green'
}
