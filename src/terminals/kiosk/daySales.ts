import { computed, getCurrentScope, reactive, ref } from 'vue'
import { ticketTypeApi } from '@/core/api/tickets'
import { isCardProduct, type TicketTypeOnSale } from '@/core/records/tickets'
import { useLoad } from '@/core/use/load'
import { dayStrip, runLimited, stockOf, UNKNOWN_STOCK, type KioskDay } from './dayStrip'

const LOOKUPS_AT_ONCE = 6

/** The next thirty days and what is sold on each, looked up for one visitor. */
export function useDaySales(scenicId?: number) {
  const days = ref(dayStrip())
  const day = ref(days.value[0]!.value)
  const found = reactive(new Map<string, TicketTypeOnSale[]>())
  const scope = getCurrentScope()!

  async function lookUp(date: string): Promise<TicketTypeOnSale[]> {
    const onSale = await ticketTypeApi.onSale({ scenicId, date, channel: 'self_kiosk' })
    // A card opens the gate only once the window has activated it.
    const types = onSale.filter((type) => !isCardProduct(type))
    found.set(date, types)
    return types
  }

  async function lookUpStock(one: KioskDay): Promise<void> {
    if (!scope.active) return
    const types = await lookUp(one.value).catch(() => undefined)
    Object.assign(one, types ? stockOf(types) : UNKNOWN_STOCK)
  }

  void runLimited(days.value, LOOKUPS_AT_ONCE, lookUpStock)

  // The chosen day doesn't wait for its turn.
  const { busy, failure, reload } = useLoad((date: string) => found.get(date) ?? lookUp(date), {
    of: () => day.value,
    failed: '加载票种失败',
  })
  const types = computed(() => found.get(day.value) ?? [])

  return reactive({ days, day, types, busy, failure, reload })
}
