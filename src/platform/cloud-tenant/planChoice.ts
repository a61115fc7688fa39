import type { PackagePlan } from '@/core/records/ec/platform'

/** A commerce package as an option of a select. */
export type PlanChoice = Pick<PackagePlan, 'planCode' | 'planName'>

export const choiceOf = ({ planCode, planName, code = '', name = '' }: PackagePlan): PlanChoice => ({
  planCode: planCode || code,
  planName: planName || name,
})
