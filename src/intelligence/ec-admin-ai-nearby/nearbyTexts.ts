import { formatDateTime } from '@/core/lib/dates'
import { NO_VALUE } from '@/core/lib/money'
import type { NearbyCollectTask, NearbyRunResult } from '@/core/records/ec/nearby'

/** When the next collection is due. */
export const dueText = (days: number | null | undefined): string =>
  typeof days !== 'number' ? NO_VALUE : days <= 0 ? '已到期' : `${days} 天`

/** "2026-05-01 08:30:15" */
export const timeText = (time: string | null | undefined): string => formatDateTime(time).slice(0, 19)

export const kmText = (km: number | null | undefined): string => `${km ?? NO_VALUE} km`

/** What the answer of a finished run would have said. */
export const resultOf = (run: NearbyCollectTask): NearbyRunResult => ({
  ...run,
  degraded: run.providerCode === 'LOCAL',
  degradeReason: run.errMsg,
  simulated: run.providerCode === 'SIMULATED',
})

/** What a run has brought. Nobody must take the reference set for a model's work. */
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
