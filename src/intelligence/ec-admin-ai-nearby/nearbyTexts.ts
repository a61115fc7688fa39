import { formatDateTime } from '@/core/lib/dates'
import { NO_VALUE } from '@/core/lib/money'
import type { NearbyCollectTask, NearbyRunResult } from '@/core/records/ec/nearby'

/** Time until the next collection, such as "12 天". */
export function dueText(days: number | null | undefined): string {
  if (typeof days !== 'number') return NO_VALUE
  return days <= 0 ? '已到期' : `${days} 天`
}

/** "2026-05-01 08:30:15" */
export const timeText = (time: string | null | undefined): string => formatDateTime(time).slice(0, 19)

export const kmText = (km: number | null | undefined): string => `${km ?? NO_VALUE} km`

/** Rebuilds the lost response of a finished run from its row in the ledger. */
export const resultOf = (run: NearbyCollectTask): NearbyRunResult => ({
  ...run,
  degraded: run.providerCode === 'LOCAL',
  degradeReason: run.errMsg,
  simulated: run.providerCode === 'SIMULATED',
})

/** Summary of a run. It names a reference set as such, so that it isn't mistaken for a model's result. */
export function runText({
  merchantPassed = 0,
  merchantBlocked = 0,
  facilityPassed = 0,
  facilityBlocked = 0,
  degraded,
  simulated,
}: NearbyRunResult): string {
  const blocked = merchantBlocked + facilityBlocked
  return [
    `采集完成：商家 ${merchantPassed} 条入库，设施 ${facilityPassed} 条入库`,
    blocked > 0 && `，${blocked} 条被内容审核拦截`,
    degraded
      ? '（⚠\uFE0F 已降级为参考集，非模型产出）'
      : simulated && '（本次使用内置参考集，未配置大模型密钥）',
  ]
    .filter(Boolean)
    .join('')
}
