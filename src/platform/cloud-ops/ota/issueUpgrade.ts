import { computed, ref, type Ref } from 'vue'
import { cloudCenterApi } from '@/core/api/cloud'
import type { UpgradeSystem, UpgradeTenantRow } from '@/core/records/cloud'
import { confirmed } from '@/core/ui/actions'
import { message } from '@/core/ui/message'
import { useOnce } from '@/core/use/once'
import { isIssued, resultText } from './upgradeWords'

/** Issues upgrades after a question; `reload` reads again what they change. */
export function useIssueUpgrade(systems: Ref<readonly UpgradeSystem[]>, reload: () => Promise<unknown>) {
  const { create, unsure } = useOnce()
  const running = ref(0)
  let again = async () => {}

  async function send(tenants: UpgradeTenantRow[], target: string): Promise<void> {
    const request = { tenantIds: tenants.map(({ tenantId }) => tenantId), target }
    running.value++
    try {
      const done = await create({
        request,
        send: () => cloudCenterApi.issueUpgrade(request),
        alike: () => cloudCenterApi.upgradeList(),
        isIn: (now, before) => isIssued(request, systems.value, now, before),
        reload: () => {}, // Only once it is done, below.
        failed: '升级下发失败',
      })
      if (!done) return
      const { reply, isOther } = done
      if (reply?.failed) message.warning(resultText(reply))
      else if (!isOther) message.success(reply ? resultText(reply) : '升级指令已下发，各用户的结果见升级历史')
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
