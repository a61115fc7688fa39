import { ref } from 'vue'
import { isRefusal } from '@/core/http'
import { inform, tellFailure } from './actions'
import { failureSentence, type Tell } from './failure'
import { useRequestKeys } from './idempotency'

interface Write<Reply> {
  /**
   * What is asked for, without secrets. The same once more is the same request, also from a dialog that was
   * opened again.
   */
  request: unknown
  send: (key: string) => Promise<Reply>
  /** Reads the record afresh, shows it on the screen, and says whether the request is in it. */
  isDone: () => Promise<boolean>
  /** The sentence for a refusal that brings none. */
  failed: string
  /** Tells a refusal in another way than in passing. */
  tell?: Tell
  /** The service can't do it a second time, so that a lost answer may be asked for again. */
  answersAgain?: boolean
}

type Done<Reply> = { reply?: Reply } | undefined

/** For the button of a write while nobody knows how the last one ended. */
export const LOOK_AGAIN = '查询结果'

const { withKey, forget } = useRequestKeys()

/**
 * For what must not happen twice: money that moves, a handover, a new entry. When nobody answers, the record
 * is read before the button is offered again, and the screen goes on if the request turns out to be done.
 *
 *     const { once, unsure } = useOnce()
 *
 *     const done = await once({
 *       request,
 *       send: (key) => cardApi.refund(request, key),
 *       isDone: async () => (await cardApi.detail(cardNo)).refundStatus === 1,
 *       failed: '退卡失败',
 *     })
 *     if (done) emit('refunded')
 *
 * While `unsure`, the record could not be read either. The next press then only reads, and its button says
 * so: `unsure ? LOOK_AGAIN : '确认退卡'`.
 */
export function useOnce() {
  const unsure = ref(false)
  let unread: Write<unknown>

  /** True in a condition exactly when it is done. `reply` is missing when only the record says so. */
  async function once<Reply>(write: Write<Reply>): Promise<Done<Reply>> {
    if (!unsure.value) {
      try {
        return { reply: await withKey(lineOf(write), write.request, write.send) }
      } catch (error) {
        const sentence = failureSentence(error, write.failed)
        if (isRefusal(error)) return void (write.tell ?? tellFailure)(sentence, 'error')
      }
      unread = write
    }
    return (await lookUp(unread)) as Done<Reply>
  }

  async function lookUp(write: Write<unknown>): Promise<Done<unknown>> {
    try {
      const isDone = await write.isDone()
      unsure.value = false
      if (isDone) return { reply: await lostReply(write) }
      await tell('服务没有答复。重新查询后确认：刚才的操作没有生效，核对后可以重试。')
    } catch (error) {
      unsure.value = true
      const reason = failureSentence(error, '查询失败')
      await tell(`服务没有答复，结果也没有查到（${reason}）。请稍后先查询结果，不要重复办理。`)
    }
    return undefined
  }

  return { once, unsure }
}

const lineOf = ({ request }: Write<unknown>) => JSON.stringify(request)

async function lostReply(write: Write<unknown>): Promise<unknown> {
  const line = lineOf(write)
  const reply = write.answersAgain
    ? await withKey(line, write.request, write.send).catch(() => undefined)
    : undefined
  forget(line)
  return reply
}

/** Stays until it is read. */
const tell = (sentence: string) => inform(sentence, { title: '结果未知' })
