import { computed, getCurrentScope, onScopeDispose, reactive, ref } from 'vue'
import { deviceApi } from '@/core/api/devices'
import { safeLink } from '@/core/lib/link'
import { isInShell, onShellEvent, shellVersionName } from '@/core/lib/shell'
import { message } from '@/core/ui/message'
import { failureSentence } from '@/core/use/failure'
import { waitForAppVersion } from './machine'
import type { AgentProfile } from './profiles'

/** The app's version, and the offer of a newer one. `mayInterrupt` is false while a customer must not be disturbed. */
export function useUpdate({ line, updateNote }: AgentProfile, mayInterrupt: () => boolean) {
  const versionName = ref(shellVersionName())
  const newest = reactive({ hasUpdate: false, version: '', apkUrl: '', force: false })
  /** What nobody asked for waits until it disturbs nobody. */
  const offered = ref<'no' | 'when free' | 'now'>('no')
  const isOpen = computed(() => offered.value === 'now' || (offered.value === 'when free' && mayInterrupt()))
  const apkLink = computed(() => safeLink(newest.apkUrl))
  const scope = getCurrentScope()!

  /** `asked`: somebody waits for the answer. */
  async function check(asked = false): Promise<void> {
    const tell = (sentence: string, type: 'success' | 'warning' | 'error') => {
      if (scope.active && (asked || mayInterrupt())) message({ message: sentence, type, grouping: true })
    }
    const versionCode = await waitForAppVersion()
    if (!versionCode) {
      if (isInShell()) tell('未取到 App 版本号，跳过升级检查', 'warning')
      return
    }
    try {
      const reply = await deviceApi.versionCheck({ line, versionCode })
      newest.hasUpdate = !!reply.hasUpdate
      newest.version = reply.latestVersion ?? ''
      newest.apkUrl = reply.apkUrl ?? ''
      newest.force = !!reply.force
      offered.value = !newest.hasUpdate ? 'no' : asked ? 'now' : 'when free'
      if (!newest.hasUpdate) tell(`当前已是最新版本 v${versionName.value}`, 'success')
    } catch (error) {
      tell(failureSentence(error, '版本检查失败：'), 'error')
    }
  }

  const close = () => void (offered.value = 'no')

  /** The app takes the new window for a download, and then offers to install it. */
  function install(): void {
    if (apkLink.value) window.open(apkLink.value, '_blank', 'noopener')
    close()
  }

  const stopListening = onShellEvent('app:version', (detail) => {
    versionName.value = detail?.name || versionName.value
  })
  onScopeDispose(() => {
    stopListening()
  })

  return { versionName, newest, isOpen, apkLink, note: updateNote, check, close, install }
}
