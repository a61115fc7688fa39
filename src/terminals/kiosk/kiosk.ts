import { computed, inject, provide, reactive, ref, shallowRef, watch, type InjectionKey } from 'vue'
import { scenicApi } from '@/core/api/scenic'
import { unreachablePath } from '@/core/lib/lazy'
import type { ScenicArea } from '@/core/records/scenic'
import { useAuthStore } from '@/core/session/auth'
import { attempt } from '@/core/ui/actions'
import { message } from '@/core/ui/message'
import { useBusy } from '@/core/use/busy'
import { closeOverlays } from '@/core/use/overlays'
import { useAgent, type Agent } from '../agent/agent'
import { KIOSK } from '../agent/profiles'
import { useCartStore } from '../shared/cart'
import { signIn, storedAccount } from './account'
import { useIdleTimer } from './idleTimer'
import { usePaper } from './paper'
import { closePrintWindow } from './printedTickets'
import { useVoice } from './voice'

/** Shown when a visitor leaves while the result of a payment is unknown. */
export const MAY_BE_PAID = '刚才的付款结果未知，请勿重复购票：稍后点「取票」，用购票手机号或身份证查询'
const MAY_BE_PAID_SHOWN_MS = 60_000

type Mode = 'idle' | 'buy' | 'pick'

export type Kiosk = ReturnType<typeof createKiosk>

const KEY: InjectionKey<Kiosk> = Symbol('kiosk')

/** State of the machine. The data of a visitor belongs to the components `Purchase` and `Pickup` instead. */
export function provideKiosk(): Kiosk {
  const kiosk = createKiosk()
  provide(KEY, kiosk)
  return kiosk
}

export const useKiosk = (): Kiosk => inject(KEY)!

function createKiosk() {
  const auth = useAuthStore()
  const cart = useCartStore()
  const mode = ref<Mode>('idle')
  const scenic = shallowRef<ScenicArea>()
  /** The settings dialog that staff have opened. */
  const settingsDialog = ref<'media' | 'account'>()
  const { busy: isStarting, busyWhile } = useBusy()

  const voice = useVoice()
  const agent: Agent = useAgent(KIOSK, {
    paperRemain: () => paper.sheetsLeft.value,
    beforeReport: () => paper.checkRefill(),
    // Before the machine is activated, the version check fails, and visitors would see the error.
    canInterrupt: () => mode.value === 'idle' && auth.isLogin,
  })
  const paper = usePaper(() => agent)
  const idleTimer = useIdleTimer(
    () => mode.value !== 'idle' || !!settingsDialog.value || agent.fault.isOpen,
    () => {
      backToIdle()
      message.info('长时间无操作，已返回首页')
    },
  )

  const deviceCode = computed(() => {
    const device = agent.devices.find(({ deviceId }) => String(deviceId) === String(agent.deviceId))
    return String(device?.sn || device?.deviceCode || device?.deviceId || '自助机')
  })

  /** Loads the scenic area and the machine's device, unless they are loaded already. */
  async function loadScenicAndDevice(): Promise<void> {
    if (!scenic.value) {
      const areas = await attempt(() => scenicApi.scenics(), '加载景区失败')
      scenic.value = areas?.reply[0]
    }
    if (!agent.devices.length) {
      await agent.findDevice()
      await agent.sendStatus()
    }
  }

  /** Opens the dialog for the machine's account. Resolves when it is closed. */
  const askForAccount = () =>
    new Promise<void>((resolve) => {
      settingsDialog.value = 'account'
      watch(settingsDialog, () => resolve(), { once: true })
    })

  /** Starts a purchase or a pick-up for the next visitor. */
  const start = (newMode: Exclude<Mode, 'idle'>) =>
    busyWhile(async () => {
      // The next visitor must not see messages about the previous one's payment.
      message.closeAll()
      voice.greetOnce(scenic.value?.name)
      if (!auth.isLogin) {
        const account = storedAccount()
        if (account) {
          // After an error the visitor can still fill the cart: the machine signs in again for the payment.
          await attempt(() => signIn(account), '设备激活失败')
        } else {
          await askForAccount()
          if (!auth.isLogin) return
        }
      }
      if (auth.isLogin) await loadScenicAndDevice()
      cart.clear()
      idleTimer.restart()
      mode.value = newMode
    })

  /** Returns to the start screen, and removes everything that belongs to the visitor. */
  function backToIdle(): void {
    mode.value = 'idle'
    voice.cancelAnnouncement()
    closePrintWindow()
    closeOverlays()
    message.closeAll()
    if (cart.hasUnknown)
      message.warning({ message: MAY_BE_PAID, duration: MAY_BE_PAID_SHOWN_MS, showClose: true })
    cart.clear()
    idleTimer.restart()
  }

  /**
   * Reloads the page when its code can't be loaded any more after a new deployment. Not during a payment, nor while
   * the result of one is unknown, and not without a connection: the loaded version can then still be used.
   */
  watch(
    unreachablePath,
    async (path) => {
      if (!path || idleTimer.isPaused.value || cart.hasUnknown) return
      unreachablePath.value = ''
      backToIdle()
      const page = await fetch('/kiosk').catch(() => undefined)
      if (page?.ok) location.reload()
      else message.warning('网络中断，请稍后再试')
    },
    { flush: 'sync' },
  )

  return reactive({
    mode,
    scenic,
    settingsDialog,
    isStarting,
    deviceCode,
    voice,
    agent,
    paper,
    idleTimer,
    loadScenicAndDevice,
    start,
    backToIdle,
  })
}
