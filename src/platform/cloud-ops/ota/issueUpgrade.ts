import { computed, ref } from 'vue'
import { cloudCenterApi } from '@/core/api/cloud'
import type { UpgradeTenantRow } from '@/core/records/cloud'
import { message } from '@/core/ui/message'
import { confirmed } from '@/core/use/actions'
import { useOnce } from '@/core/use/once'
import { resultText } from './upgradeWords'

/** Issues upgrades after a question; `reload` reads again what they change. */
export function useIssueUpgrade(reload: () => Promise<unknown>) {
  const { once, unsure } = useOnce()
  const running = ref(0)
  let again = async () => {}

  async function send(tenants: UpgradeTenantRow[], target: string): Promise<void> {
    const lastTimes = new Map(tenants.map(({ tenantId, lastTime }) => [tenantId, lastTime]))
    const request = { tenantIds: [...lastTimes.keys()], target }
    running.value++
    try {
      const done = await once({
        request,
        send: () => cloudCenterApi.issueUpgrade(request),
        // A customer's last upgrade is then another one than before.
        isDone: async () =>
          (await cloudCenterApi.upgradeList()).some(
            ({ tenantId, lastTime }) => lastTimes.has(tenantId) && lastTime !== lastTimes.get(tenantId),
          ),
        failed: '升级下发失败',
      })
      if (!done) return
      message.success(done.reply ? resultText(done.reply) : '升级指令已下发，各用户的结果见升级历史')
      await reload()
    } finally {
      running.value--
    }
  }

  return {
    issuing: computed(() => running.value > 0),
    /** Nobody knows how the last one ended; `lookAgain` finds out. */
    unsure,
    lookAgain: () => again(),
    async issue(tenants: UpgradeTenantRow[], target: string, question: string): Promise<void> {
      if (!(await confirmed(question, { title: 'OTA 远程升级', confirmButtonText: '确认下发' }))) return
      again = () => send(tenants, target)
      await again()
    },
  }
}
