import { onMounted, ref } from 'vue'
import { withClickLock } from '@/core/use/clickGuard'
import { useKiosk } from './kiosk'

export interface KioskStep {
  label: string
  /** Spoken text when the step opens. */
  prompt: string
  /** Label of the main button. Missing for steps that have their own buttons. */
  action?: string
}

export const KIOSK_BUY_STEPS: KioskStep[] = [
  {
    label: '选择日期',
    prompt: '第一步，请选择游玩日期，默认为今天，可以向后选择三十天内的日期。',
    action: '下一步：选票型',
  },
  {
    label: '选择票型',
    prompt: '第二步，请选择票型，点击票型即可增加一张。',
    action: '下一步：填信息',
  },
  {
    label: '填写信息',
    prompt: '第三步，请输入每位游客的身份证号码和手机号码，也可以直接刷身份证。',
    action: '去支付',
  },
  {
    label: '支付',
    prompt: '第四步，请选择支付方式，并将付款码对准扫码口。',
    action: '确认支付',
  },
  { label: '出票', prompt: '购票成功，请取走您的门票，可凭二维码或刷身份证入园。' },
]

export const KIOSK_PICK_STEPS: KioskStep[] = [
  { label: '身份核验', prompt: '请将身份证放置在读卡区，也可以输入身份证号码或者订票手机号。' },
  { label: '选择订单', prompt: '请选择需要打印的订单。', action: '下一步' },
  {
    label: '确认',
    prompt: '请确认取票信息，确认无误后点击确认取票。',
    action: '确认取票',
  },
  { label: '打印门票', prompt: '正在打印门票，请取走您的门票。' },
]

/** Navigates between the steps of a purchase or pick-up, and speaks the text of each. */
export function useSteps(steps: KioskStep[]) {
  const { voice, idleTimer } = useKiosk()
  const step = ref(0)

  /** Opens a step. `prompt` replaces the spoken text of the step. */
  function go(to: number, prompt = steps[to]!.prompt): void {
    step.value = to
    idleTimer.restart()
    voice.announce(prompt)
  }

  /**
   * Runs the action of the main button. If it opens another step, further clicks are ignored for a moment, so that a
   * double click doesn't pay or print without the visitor seeing that step.
   */
  function runAction(work: () => unknown): Promise<unknown> {
    const stepBefore = step.value
    return withClickLock(work, { isDone: () => step.value !== stepBefore })
  }

  onMounted(() => go(0))

  return {
    step,
    go,
    runAction,
    next: () => go(step.value + 1),
    back: () => go(Math.max(0, step.value - 1)),
  }
}
