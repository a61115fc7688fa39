import type { FunnelReply } from '@/core/records/ec/tickets'

export interface FunnelStep {
  name: string
  /** Missing where the service gave none. */
  value?: number
}

/** The stages of a funnel, whatever the reply calls them. */
export function funnelSteps(reply: FunnelReply): FunnelStep[] {
  const stages = Array.isArray(reply) ? reply : (reply?.stages ?? reply?.list ?? [])
  return stages.map(({ name, stage, label, value, count }) => ({
    name: name || stage || label || '阶段',
    value: value ?? count ?? undefined,
  }))
}

/** How long a step's bar is beside the longest: whole percent. */
export function barPercent(steps: FunnelStep[], { value = 0 }: FunnelStep, least = 0): number {
  const longest = Math.max(1, ...steps.map((step) => step.value ?? 0))
  return Math.max(least, Math.round((value / longest) * 100))
}

/** How much of the first step came this far: percent with one decimal. */
export const shareOfFirst = ([first]: FunnelStep[], { value = 0 }: FunnelStep): string =>
  first?.value ? ((value / first.value) * 100).toFixed(1) : '0.0'
