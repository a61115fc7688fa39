import { reactive, ref, shallowRef, type Ref } from 'vue'
import { deviceApi } from '@/core/api/devices'
import type { Id } from '@/core/records/common'
import type { FaultCatalogEntry, PaperStatus } from '@/core/records/devices'
import { useAuthStore } from '@/core/session/auth'
import { attempt } from '@/core/ui/actions'
import { message } from '@/core/ui/message'
import type { AgentProfile } from './profiles'

/** What somebody in front of the device tells of its faults. */
export function useFaultReport(
  { signInFirst, fault: texts }: AgentProfile,
  deviceId: Ref<Id | undefined>,
  paperStatus: Ref<PaperStatus>,
  sendStatus: () => void,
) {
  const auth = useAuthStore()
  const catalog = shallowRef<FaultCatalogEntry[]>([])
  const form = reactive({ faultCode: '', paperStatus: undefined as PaperStatus | undefined, detail: '' })
  const isOpen = ref(false)

  async function loadCatalog(): Promise<void> {
    catalog.value = await deviceApi.faultCatalog().catch(() => catalog.value)
  }

  function open(): void {
    if (signInFirst && !auth.isLogin) return void message.warning(signInFirst)
    if (!catalog.value.length) void loadCatalog()
    isOpen.value = true
  }

  const close = () => void (isOpen.value = false)

  /** Says whether the service took it. The code stays chosen: the same fault often comes again. */
  async function send(): Promise<boolean> {
    const sent = await attempt(
      () =>
        deviceApi.faultReport({
          deviceId: deviceId.value ?? null,
          faultCode: form.faultCode,
          detail: form.detail.trim() || null,
          paperStatus: form.paperStatus ?? null,
          autoDispatch: true,
        }),
      '上报失败：',
    )
    if (!sent) return false
    message.success(sent.reply?.tip || '故障已上报')
    form.detail = ''
    paperStatus.value = form.paperStatus ?? paperStatus.value
    // A machine knows that it was repaired once its record has said otherwise.
    sendStatus()
    return true
  }

  return { texts, catalog, form, isOpen, loadCatalog, open, close, send }
}
