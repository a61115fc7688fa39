import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import { shiftApi } from '@/core/api/shifts'
import { messageOf } from '@/core/http'
import type { ShiftCloseRequest, ShiftCloseResult, ShiftSummary } from '@/core/records/shifts'

/** The signed-in seller's cash shift. A window can sell only during a shift. */
export const useShiftStore = defineStore('shift', () => {
  const onDuty = ref(false)
  const shiftNo = ref('')
  const beginTime = ref('')
  const saleQty = ref(0)
  const saleAmountYuan = ref('0.00')
  /** True after the first response or error. Until then, screens must not warn about a missing shift. */
  const loaded = ref(false)
  const error = ref('')
  const runningCalls = ref(0)

  const loading = computed(() => runningCalls.value > 0)
  const onDutyText = computed(() => {
    if (onDuty.value) return `当班中 · 售票 ${saleQty.value} 张 / ¥${saleAmountYuan.value}`
    return error.value ? '班次没有查到' : '未开班'
  })

  // Requests are numbered, so that a late response can't replace a newer one, or show the previous seller's shift.
  let lastRequest = 0
  let lastShown = 0

  async function whileLoading<T>(work: () => Promise<T>): Promise<T> {
    runningCalls.value += 1
    try {
      return await work()
    } finally {
      runningCalls.value -= 1
    }
  }

  function show(shift: ShiftSummary): void {
    onDuty.value = shift.onDuty === true
    shiftNo.value = shift.shiftNo ?? ''
    beginTime.value = shift.beginTime ?? ''
    saleQty.value = shift.saleQty ?? 0
    saleAmountYuan.value = shift.saleAmountYuan ?? '0.00'
  }

  /** Returns true for an outdated response; any other becomes the last one shown. */
  function isOutdated(request: number): boolean {
    if (request < lastShown) return true
    lastShown = request
    return false
  }

  const refresh = () =>
    whileLoading(async () => {
      const request = ++lastRequest
      try {
        const shift = await shiftApi.current()
        if (isOutdated(request)) return onDuty.value
        show(shift ?? {})
        error.value = ''
      } catch (failure) {
        if (isOutdated(request)) return onDuty.value
        onDuty.value = false
        error.value = messageOf(failure, '')
      }
      loaded.value = true
      return onDuty.value
    })

  const open = () =>
    whileLoading(async () => {
      await shiftApi.open()
      return refresh()
    })

  const close = (request?: ShiftCloseRequest): Promise<ShiftCloseResult> =>
    whileLoading(async () => {
      const result = await shiftApi.close(request)
      await refresh()
      return result
    })

  function reset(): void {
    lastShown = ++lastRequest
    show({})
    loaded.value = false
    error.value = ''
  }

  return {
    onDuty,
    shiftNo,
    beginTime,
    saleQty,
    saleAmountYuan,
    loading,
    loaded,
    error,
    onDutyText,
    refresh,
    open,
    close,
    reset,
  }
})
