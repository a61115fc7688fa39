import { h } from 'vue'
import { ecAiNearbyApi } from '@/core/api/ec/nearby'
import type { NearbyRunResult } from '@/core/records/ec/nearby'
import { confirmed, showNotice } from '@/core/ui/actions'
import { message } from '@/core/ui/message'
import { useBusy } from '@/core/use/busy'
import { useOnce } from '@/core/use/once'
import { dueText, resultOf, runText } from './nearbyTexts'

/** Codes of COLLECT_TASK_STATUS. */
const SUCCEEDED = 1
const FAILED = 2

const informOfFallback = ({ degradeReason }: NearbyRunResult) =>
  showNotice(
    [
      '本次采集已完成，但数据【不是大模型产出的】。',
      '云端模型调用失败，系统已回退到内置参考集（页面与采集批次均已标记为「参考集」）。',
      `原因：${degradeReason || '未知'}`,
      '请到「大模型平台」核对服务商配置后重新采集。',
    ].map((line) => h('p', { style: { marginBottom: '12px' } }, line)),
    { title: '采集已降级为参考集', confirmButtonText: '我知道了' },
  )

/** Starts collections. They cost tokens, and can take longer than the timeout of the call. */
export function useCollection(reload: () => Promise<unknown>) {
  const { busy, busyWhile } = useBusy()
  const { create, isResultUnknown } = useOnce()
  let wasForced = false

  const collect = (force: boolean) =>
    busyWhile(async () => {
      wasForced = force
      const done = await create({
        request: { force },
        about: 'collection of the neighbourhood',
        send: () => ecAiNearbyApi.run(force),
        findSimilar: () => ecAiNearbyApi.tasks(1),
        findAdded: ([now], [before]) => now?.taskNo !== before?.taskNo && now,
        // After a success the lists are reloaded below; a refusal changes nothing.
        reload: () => {},
        failed: '采集失败',
      })
      if (!done) return
      const { reply, found, isEarlierRequest } = done
      // A failed run has a row in the ledger, too.
      if (found?.status === FAILED) {
        message.error(['采集失败', found.errMsg].filter(Boolean).join('：'))
        return
      }
      const result = reply ?? (found?.status === SUCCEEDED ? resultOf(found) : undefined)
      if (result?.degraded) void informOfFallback(result)
      if (!isEarlierRequest) message.success(result ? runText(result) : '采集已发起，结果见「采集批次」')
      await reload()
    })

  async function forceRun(daysLeft: number | null | undefined): Promise<void> {
    const question = `距下次刷新还有 ${dueText(daysLeft)}。强制刷新会立即发起一轮采集并产生模型调用费用，确认继续？`
    if (await confirmed(question, { title: '强制刷新确认' })) await collect(true)
  }

  return {
    busy,
    run: () => collect(false),
    forceRun,
    /** The result of the last run is unknown. `checkResult` must find it before another run can start. */
    isResultUnknown,
    checkResult: () => collect(wasForced),
  }
}
