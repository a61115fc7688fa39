import { computed, inject, provide, reactive, ref, shallowRef, watch, type InjectionKey } from 'vue'
import { scenicApi } from '@/core/api/scenic'
import { unreachablePath } from '@/core/lib/late'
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
import { useAttention } from './attention'
import { usePaper } from './paper'
import { closePaper } from './ticketPaper'
import { useVoice } from './voice'

/** For whoever leaves a payment without an answer. */
export const MAY_BE_PAID = '刚才的付款结果未知，请勿重复购票：稍后点「取票」，用购票手机号或身份证查询'
const READING_MS = 60_000

type Mode = 'idle' | 'buy' | 'pick'

export type Kiosk = ReturnType<typeof createKiosk>

const KEY: InjectionKey<Kiosk> = Symbol('kiosk')

/** The machine itself, which outlives its visitors. What belongs to one of them lives in the screen of their mode. */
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
  /** What the crew sets up on this machine. */
  const setup = ref<'media' | 'account'>()
  const { busy: isStarting, busyWhile } = useBusy()

  const voice = useVoice()
  const agent: Agent = useAgent(KIOSK, {
    paperRemain: () => paper.left.value,
    beforeReport: () => paper.noticeRefill(),
    // Before it is activated the service tells it no version, and visitors would read why.
    mayInterrupt: () => mode.value === 'idle' && auth.isLogin,
  })
  const paper = usePaper(() => agent)
  const attention = useAttention(
    () => mode.value !== 'idle' || !!setup.value || agent.fault.isOpen,
    () => {
      backToIdle()
      message.info('长时间无操作，已返回首页')
    },
  )

  const deviceCode = computed(() => {
    const own = agent.devices.find(({ deviceId }) => String(deviceId) === String(agent.deviceId))
    return String(own?.sn || own?.deviceCode || own?.deviceId || '自助机')
  })

  /** Learns where it stands and which device it is, if it doesn't know yet. */
  async function settleIn(): Promise<void> {
    if (!scenic.value) {
      const areas = await attempt(() => scenicApi.scenics(), '加载景区失败')
      scenic.value = areas?.reply[0]
    }
    if (!agent.devices.length) {
      await agent.identify()
      await agent.sendStatus()
    }
  }

  /** Somebody of the crew enters the machine's account; done when the dialog has closed. */
  const askForAccount = () =>
    new Promise<void>((resolve) => {
      setup.value = 'account'
      watch(setup, () => resolve(), { once: true })
    })

  const start = (wanted: Exclude<Mode, 'idle'>) =>
    busyWhile(async () => {
      // What became of the last visitor's payment is not for the next one.
      message.closeAll()
      voice.greetOnce(scenic.value?.name)
      if (!auth.isLogin) {
        const account = storedAccount()
        if (account) await attempt(() => signIn(account), '设备激活失败')
        else await askForAccount()
        if (!account && !auth.isLogin) return
      }
      if (auth.isLogin) await settleIn()
      cart.clear()
      attention.renew()
      mode.value = wanted
    })

  /** The next visitor finds nothing of the one before. */
  function backToIdle(): void {
    mode.value = 'idle'
    voice.hush()
    closePaper()
    closeOverlays()
    message.closeAll()
    if (cart.hasUnknown) message.warning({ message: MAY_BE_PAID, duration: READING_MS, showClose: true })
    cart.clear()
    attention.renew()
  }

  /** Nobody else would load a new version. Without a connection the old one serves on, and a payment comes first. */
  watch(
    unreachablePath,
    async (path) => {
      if (!path || attention.isHeld.value || cart.hasUnknown) return
      unreachablePath.value = ''
      backToIdle()
      const page = await fetch('/kiosk').catch(() => undefined)
      if (page?.ok) location.reload()
      else message.warning('网络中断，请稍后再试')
    },
    { flush: 'sync' },
  )

  return reactive({
    ...{ mode, scenic, setup, isStarting, deviceCode },
    ...{ voice, agent, paper, attention },
    ...{ settleIn, start, backToIdle },
  })
}
