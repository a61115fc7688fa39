import { reactive, ref, shallowRef, type Ref } from 'vue'
import { deviceApi } from '@/core/api/devices'
import type { Id } from '@/core/records/common'
import type { FaultCatalogEntry, PaperStatus } from '@/core/records/devices'
import { useAuthStore } from '@/core/session/auth'
import { attempt } from '@/core/ui/actions'
import { message } from '@/core/ui/message'
import type { AgentProfile } from './profiles'

/** The form in which staff or visitors report a fault of the device. */
export function useFaultReport(
  { signInMessage, fault: texts }: AgentProfile,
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
    if (signInMessage && !auth.isLogin) return void message.warning(signInMessage)
    if (!catalog.value.length) void loadCatalog()
    isOpen.value = true
  }

  const close = () => {
    isOpen.value = false
  }

  /** Sends the report and returns whether that worked. The fault code stays selected, because faults often recur. */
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
    // Updates the device's record at once: a later change back in the record means that the paper was refilled.
    sendStatus()
    return true
  }

  return { texts, catalog, form, isOpen, loadCatalog, open, close, send }
}
