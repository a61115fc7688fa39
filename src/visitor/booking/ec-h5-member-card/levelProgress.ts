import { MEMBER_LEVELS } from '@/core/records/memberAccounts'

const LEVELS = Object.values(MEMBER_LEVELS)

/** Progress towards the next level, in whole per cent. */
export function levelProgressOf(growth = 0): number {
  const reached = LEVELS.filter(({ from }) => from <= growth).length
  const level = LEVELS[reached - 1]
  const next = LEVELS[reached]
  if (!level) return 0
  if (!next) return 100
  return Math.min(99, Math.round(((growth - level.from) / (next.from - level.from)) * 100))
}
