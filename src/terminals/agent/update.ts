import { computed, getCurrentScope, onScopeDispose, reactive, ref } from 'vue'
import { deviceApi } from '@/core/api/devices'
import { safeLink } from '@/core/lib/link'
import { isInShell, onShellEvent, shellVersionName } from '@/core/lib/shell'
import { message } from '@/core/ui/message'
import { failureMessage } from '@/core/use/failure'
import { waitForAppVersion } from './machine'
import type { AgentProfile } from './profiles'

/** The app's version, and the notice about a newer one. `canInterrupt` is false while a customer uses the terminal. */
export function useUpdate({ line, updateNote }: AgentProfile, canInterrupt: () => boolean) {
  const versionName = ref(shellVersionName())
  const newest = reactive({ hasUpdate: false, version: '', apkUrl: '', force: false })
  /** 'when idle': the notice of an automatic check waits until `canInterrupt` is true. */
  const notice = ref<'closed' | 'when idle' | 'open'>('closed')
  const isOpen = computed(() => notice.value === 'open' || (notice.value === 'when idle' && canInterrupt()))
  const apkLink = computed(() => safeLink(newest.apkUrl))
  const scope = getCurrentScope()!

  /** `isManual`: the user has clicked on the version, so the result is shown at once. */
  async function check(isManual = false): Promise<void> {
    const notify = (sentence: string, type: 'success' | 'warning' | 'error') => {
      if (scope.active && (isManual || canInterrupt())) message({ message: sentence, type, grouping: true })
    }
    const versionCode = await waitForAppVersion()
    if (!versionCode) {
      if (isInShell()) notify('未取到 App 版本号，跳过升级检查', 'warning')
      return
    }
    try {
      const reply = await deviceApi.versionCheck({ line, versionCode })
      newest.hasUpdate = !!reply.hasUpdate
      newest.version = reply.latestVersion ?? ''
      newest.apkUrl = reply.apkUrl ?? ''
      newest.force = !!reply.force
      if (newest.hasUpdate) {
        notice.value = isManual ? 'open' : 'when idle'
      } else {
        notice.value = 'closed'
        notify(`当前已是最新版本 v${versionName.value}`, 'success')
      }
    } catch (error) {
      notify(failureMessage(error, '版本检查失败：'), 'error')
    }
  }

  const close = () => {
    notice.value = 'closed'
  }

  /** Opens the download in a new window. The app downloads the file and then offers to install it. */
  function install(): void {
    if (apkLink.value) window.open(apkLink.value, '_blank', 'noopener')
    close()
  }

  const stopListening = onShellEvent('app:version', (detail) => {
    versionName.value = detail?.name || versionName.value
  })
  onScopeDispose(stopListening)

  return { versionName, newest, isOpen, apkLink, note: updateNote, check, close, install }
}
