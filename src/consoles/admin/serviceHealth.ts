/*
 * Polls the platform service and turns each answer into one of three states for display.
 */
import { ref } from 'vue'
import { healthApi } from '@/core/api/accounts'
import { useInterval } from '@/core/use/interval'

const CHECK_EVERY_MS = 30_000

export const HEALTH = {
  pending: { text: '检测中', tone: undefined },
  up: { text: '正常', tone: 'good' },
  down: { text: '不可用', tone: 'bad' },
} as const

/** Whether the platform service is available, checked every 30 seconds. */
export function useServiceHealth() {
  const health = ref<keyof typeof HEALTH>('pending')
  useInterval(
    async () => {
      // A failed request becomes null and so counts as "down", like any status other than "UP".
      // The state "pending" lasts only until the first answer.
      const reply = await healthApi.check().catch(() => null)
      health.value = reply?.status === 'UP' ? 'up' : 'down'
    },
    CHECK_EVERY_MS,
    { immediate: true },
  )
  return health
}
