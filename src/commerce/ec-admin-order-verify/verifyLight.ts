import type { EcVerifyResult } from '@/core/records/ec/orders'

const WORDS = [
  ['red', /red|danger|fail/i],
  ['amber', /amber|yellow|warn/i],
] as const

/** The light to show. What was refused without a light is never green. */
export function lightOf({ lightColor, valid }: EcVerifyResult): 'red' | 'amber' | 'green' {
  if (!lightColor) return valid ? 'green' : 'red'
  return WORDS.find(([, words]) => words.test(lightColor))?.[0] ?? 'green'
}
