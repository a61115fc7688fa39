/*
 * Sends an upgrade once the user has confirmed it, and reports the outcome. `issue` stores the
 * confirmed request in `retry`, and `checkResult` runs that same closure again, so `create` sees
 * identical customers and target.
 */
import { computed, ref, type Ref } from 'vue'
import { cloudCenterApi } from '@/core/api/cloud'
import type { UpgradeSystem, UpgradeTenantRow } from '@/core/records/cloud'
import { confirmed } from '@/core/ui/actions'
import { message } from '@/core/ui/message'
import { useOnce } from '@/core/use/once'
import { isIssued, resultText } from './upgrades'

/** Issues upgrades after a confirmation. `reload` reloads the lists that they change. */
export function useIssueUpgrade(systems: Ref<readonly UpgradeSystem[]>, reload: () => Promise<unknown>) {
  const { create, isResultUnknown } = useOnce()
  // A counter instead of a flag: if two runs overlap, `issuing` stays true until both have ended.
  const runningCount = ref(0)
  let retry = async () => {}

  async function send(tenants: UpgradeTenantRow[], target: string): Promise<void> {
    const request = { tenantIds: tenants.map(({ tenantId }) => tenantId), target }
    runningCount.value++
    try {
      const done = await create({
        request,
        send: () => cloudCenterApi.issueUpgrade(request),
        findSimilar: () => cloudCenterApi.upgradeList(),
        findAdded: (now, before) => isIssued(request, systems.value, now, before),
        reload: () => {}, // Done below, only after the upgrade.
        failed: '升级下发失败',
      })
      if (!done) return
      const { reply, isEarlierRequest } = done
      // `failed: 0` counts as success. Without a reply, the text has no counts.
      if (reply?.failed) message.warning(resultText(reply))
      else if (!isEarlierRequest)
        message.success(reply ? resultText(reply) : '升级指令已下发，各用户的结果见升级历史')
      // Inside the `try`, so `issuing` stays true until the lists are reloaded.
      await reload()
    } finally {
      runningCount.value--
    }
  }

  return {
    issuing: computed(() => runningCount.value > 0),
    /** True while the result of the last upgrade is unknown. `checkResult` checks it. */
    isResultUnknown,
    checkResult: () => retry(),
    async issue(tenants: UpgradeTenantRow[], target: string, question: string): Promise<void> {
      if (!(await confirmed(question, { title: 'OTA 远程升级', confirmButtonText: '确认下发' }))) return
      // Set only after the confirmation, so a cancelled question leaves the earlier request
      // available to `checkResult`.
      retry = () => send(tenants, target)
      await retry()
    },
  }
}
