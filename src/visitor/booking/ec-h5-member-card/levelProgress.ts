import { MEMBER_LEVELS } from '@/core/records/memberAccounts'

const LEVELS = Object.values(MEMBER_LEVELS)

/** How much of the way to the next level is done, in whole per cent; the growth alone counts. */
export function levelProgress(growth = 0): number {
  const at = LEVELS.filter(({ from }) => from <= growth).length
  const [level, next] = [LEVELS[at - 1], LEVELS[at]]
  if (!level) return 0
  if (!next) return 100
  return Math.min(99, Math.round(((growth - level.from) / (next.from - level.from)) * 100))
}
