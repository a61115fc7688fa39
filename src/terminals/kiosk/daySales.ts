import { computed, getCurrentScope, reactive, ref } from 'vue'
import { ticketTypeApi } from '@/core/api/tickets'
import { isCardProduct, type TicketTypeOnSale } from '@/core/records/tickets'
import { useLoad } from '@/core/use/load'
import { dayStrip, runLimited, stockOf, UNKNOWN_STOCK, type KioskDay } from './dayStrip'

const MAX_PARALLEL_REQUESTS = 6

/** The next thirty days with their ticket types and stock. They are loaded anew for each visitor. */
export function useDaySales(scenicId?: number) {
  const days = ref(dayStrip())
  const day = ref(days.value[0]!.value)
  const typesByDay = reactive(new Map<string, TicketTypeOnSale[]>())
  const scope = getCurrentScope()!

  async function loadTypes(date: string): Promise<TicketTypeOnSale[]> {
    const onSale = await ticketTypeApi.onSale({ scenicId, date, channel: 'self_kiosk' })
    // Cards must be activated before the first use, which a kiosk can't do.
    const types = onSale.filter((type) => !isCardProduct(type))
    typesByDay.set(date, types)
    return types
  }

  async function loadStock(kioskDay: KioskDay): Promise<void> {
    if (!scope.active) return
    const types = await loadTypes(kioskDay.value).catch(() => undefined)
    Object.assign(kioskDay, types ? stockOf(types) : UNKNOWN_STOCK)
  }

  void runLimited(days.value, MAX_PARALLEL_REQUESTS, loadStock)

  // Loads the selected day at once, without waiting for the days before it.
  const { busy, failure, reload } = useLoad((date: string) => typesByDay.get(date) ?? loadTypes(date), {
    params: () => day.value,
    failed: '加载票种失败',
  })
  const types = computed(() => typesByDay.get(day.value) ?? [])

  return reactive({ days, day, types, busy, failure, reload })
}
