import type { FunnelReply } from '@/core/records/ec/tickets'

export interface FunnelStep {
  name: string
  /** Missing when the service sends no value. */
  value?: number
}

/** Reads the steps of a funnel. Replies use several names for the same fields. */
export function funnelSteps(reply: FunnelReply): FunnelStep[] {
  const stages = Array.isArray(reply) ? reply : (reply?.stages ?? reply?.list ?? [])
  return stages.map(({ name, stage, label, value, count }) => ({
    name: name || stage || label || '阶段',
    value: value ?? count ?? undefined,
  }))
}

/** Width of a step's bar in whole percent. The largest value has a bar of 100 percent. */
export function barPercent(steps: FunnelStep[], { value = 0 }: FunnelStep, minPercent = 0): number {
  const largest = Math.max(1, ...steps.map((step) => step.value ?? 0))
  return Math.max(minPercent, Math.round((value / largest) * 100))
}

/** Share of the first step that reached this one, in percent with one decimal. */
export const shareOfFirst = ([first]: FunnelStep[], { value = 0 }: FunnelStep): string =>
  first?.value ? ((value / first.value) * 100).toFixed(1) : '0.0'
