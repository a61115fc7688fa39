import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import { shiftApi } from '@/core/api/shifts'
import { messageOf } from '@/core/http'
import type { ShiftCloseRequest, ShiftCloseResult, ShiftSummary } from '@/core/records/shifts'

/** The signed-in seller's cash shift, without which a window can't sell. */
export const useShiftStore = defineStore('shift', () => {
  const onDuty = ref(false)
  const shiftNo = ref('')
  const beginTime = ref('')
  const saleQty = ref(0)
  const saleAmountYuan = ref('0.00')
  /** Whether an answer has come, so that nobody is warned of a missing shift before. */
  const loaded = ref(false)
  const error = ref('')
  const running = ref(0)

  const loading = computed(() => running.value > 0)
  const onDutyText = computed(() => {
    if (onDuty.value) return `当班中 · 售票 ${saleQty.value} 张 / ¥${saleAmountYuan.value}`
    return error.value ? '班次没有查到' : '未开班'
  })

  // A late answer must not cover that of a later question, nor show a seller who has signed out.
  let asked = 0
  let answered = 0

  async function whileLoading<T>(work: () => Promise<T>): Promise<T> {
    running.value += 1
    try {
      return await work()
    } finally {
      running.value -= 1
    }
  }

  function show(shift: ShiftSummary): void {
    onDuty.value = shift.onDuty === true
    shiftNo.value = shift.shiftNo ?? ''
    beginTime.value = shift.beginTime ?? ''
    saleQty.value = shift.saleQty ?? 0
    saleAmountYuan.value = shift.saleAmountYuan ?? '0.00'
  }

  function isLate(turn: number): boolean {
    if (turn < answered) return true
    answered = turn
    return false
  }

  const refresh = () =>
    whileLoading(async () => {
      const turn = ++asked
      try {
        const shift = await shiftApi.current()
        if (isLate(turn)) return onDuty.value
        show(shift ?? {})
        error.value = ''
      } catch (failure) {
        if (isLate(turn)) return onDuty.value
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
    answered = ++asked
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
