import { computed, getCurrentScope, onMounted, onScopeDispose, reactive, ref, shallowRef, watch } from 'vue'
import { deviceApi } from '@/core/api/devices'
import { deviceOfflineApi } from '@/core/api/offlineTickets'
import { saleModeApi } from '@/core/api/saleModes'
import { scenicApi } from '@/core/api/scenic'
import { ticketTypeApi } from '@/core/api/tickets'
import { serviceNow } from '@/core/http/serviceClock'
import { formatDate } from '@/core/lib/dates'
import { type Cents, yuanOf } from '@/core/lib/money'
import { storageGetJson, storageSetJson } from '@/core/lib/storage'
import type { Device } from '@/core/records/devices'
import type { OfflineTicket, OfflineTx, OfflineUploadReply } from '@/core/records/offlineTickets'
import { isCardProduct } from '@/core/records/tickets'
import { useAuthStore } from '@/core/session/auth'
import { attempt } from '@/core/ui/actions'
import { message } from '@/core/ui/message'
import { useToday } from '@/core/use/parkTime'
import { useInterval } from '@/core/use/interval'
import {
  claimTx,
  goodToday,
  loadQuota,
  loadTx,
  loadTypes,
  removeTx,
  savePulled,
  saveTypes,
  writtenOut,
} from './handheldDb'
import { noteUnlisted } from './offlineWork'

const OWN_DEVICE = 'tp_device_handheld'
const DAYS_AHEAD = 3
/** What was sold at a window is checked here as soon as the network is gone. */
const PULL_EVERY_MS = 5 * 60_000
/** Who got their light so long ago has gone on. */
const GONE_ON_MS = 500
const LOOK_EVERY_MS = 100
/** On a slow line somebody may always be waiting, and the lists have to come all the same. */
const LONGEST_WAIT_MS = 5000

export type Station = ReturnType<typeof useStation>

/** The machine itself: its network, which device it is, and its lists with their way to the service and back. */
export function useStation() {
  const { userId } = useAuthStore()
  try {
    claimTx(userId)
  } catch {
    // A full machine still uploads them.
  }
  const online = ref(navigator.onLine)
  const devices = shallowRef<Device[]>([])
  const device = shallowRef(storageGetJson<Device>(OWN_DEVICE) ?? undefined)
  const types = shallowRef(loadTypes())
  const quotas = shallowRef(loadQuota())
  const records = shallowRef(loadTx())
  const working = ref<'pull' | 'upload'>()
  /** Visitors whose light is on its way. */
  const checking = ref(0)
  /** What became of the records that are gone from the list. */
  const uploaded = ref('')
  const deviceId = computed(() => device.value?.deviceId)
  const scope = getCurrentScope()!

  /** After every change of the store. */
  function refresh(): void {
    quotas.value = loadQuota()
    records.value = loadTx()
  }

  async function loadDevices(): Promise<void> {
    const all = await deviceApi.list({ type: 'handheld' }).catch(() => [])
    if (!all.length) return
    devices.value = all
    keep(all.find((one) => String(one.deviceId) === String(deviceId.value)) ?? all[0]!)
  }

  /** Its allowance and its records go by it, also when the list of devices can't be read the next time. */
  function keep(own: Device): void {
    device.value = own
    storageSetJson(OWN_DEVICE, own)
  }

  async function loadOnSale(): Promise<void> {
    try {
      const [area] = await scenicApi.scenics()
      if (!area) return
      const { scenicId } = area
      const [onSale, day] = await Promise.all([
        ticketTypeApi.onSale({ scenicId, channel: 'handheld' }),
        // Without an answer the limit of the last time holds.
        saleModeApi.current({ scenicId, date: formatDate() }).catch(() => types.value[0]),
      ])
      types.value = onSale
        .filter((type) => !isCardProduct(type))
        .map((type) => ({ ...type, perCertLimit: day?.perCertLimit }))
      saveTypes(types.value)
    } catch {
      // The types of the last time stay.
    }
  }

  /** The office has changed a price since the types were loaded. */
  function reprice(ticketTypeId: number, priceCent: Cents): void {
    types.value = types.value.map((type) =>
      type.ticketTypeId === ticketTypeId ? { ...type, priceCent, priceYuan: yuanOf(priceCent) } : type,
    )
  }

  function choose(chosen: Device): void {
    keep(chosen)
    void pull()
  }

  let turn = Promise.resolve()

  /** One after the other: a pull beside an upload would count its records twice, or not at all. */
  function inTurn(kind: 'pull' | 'upload', work: () => Promise<unknown>): Promise<void> {
    const done = turn.then(async () => {
      if (!scope.active) return
      working.value = kind
      try {
        await work()
      } finally {
        working.value = undefined
      }
    })
    // Whatever became of it, the next one has its turn.
    turn = done.catch(() => {})
    return done
  }

  let lightAt = -Infinity
  watch(checking, () => (lightAt = performance.now()), { flush: 'sync' })

  async function betweenVisitors(): Promise<void> {
    const latest = performance.now() + LONGEST_WAIT_MS
    const isFree = () => !checking.value && performance.now() - lightAt > GONE_ON_MS
    while (!isFree() && performance.now() < latest)
      await new Promise((later) => setTimeout(later, LOOK_EVERY_MS))
  }

  /**
   * Gives the number of tickets. `unasked` is the turn of a pull that nobody asked for: it waits for a gap between
   * visitors, and stores nothing once somebody has asked for a newer one.
   */
  async function renewLists(unasked?: Promise<void>): Promise<number> {
    if (!devices.value.length) await loadDevices()
    const asked = { deviceId: deviceId.value }
    if (!asked.deviceId) throw new Error('Nobody knows the allowance of an unknown device.')
    if (unasked) await betweenVisitors()
    const askedAt = serviceNow()
    const turnedAt = performance.now()
    const options = { aside: !!unasked }
    const [tickets, quotas] = await Promise.all([
      deviceOfflineApi.ticketSync({ ...asked, days: DAYS_AHEAD }, options),
      deviceOfflineApi.quota(asked, options),
    ])
    const store = async (kept: readonly OfflineTicket[]) => {
      const text = await writtenOut(kept)
      if (unasked) await betweenVisitors()
      if (unasked && turn !== unasked) return
      savePulled(kept, quotas, askedAt, text)
      noteUnlisted(turnedAt)
    }
    // A browser keeps some 23,000 of them: on a holiday there is room for today's alone.
    await store(tickets).catch(() => store(goodToday(tickets)))
    return tickets.length
  }

  async function takeLists(): Promise<void> {
    // A price of yesterday would be taken as soon as there is no network.
    const onSale = loadOnSale()
    const pulled = await attempt(() => renewLists(), '票库拉取失败，继续使用本地库', 'warning')
    await onSale
    refresh()
    if (pulled && scope.active) message.success(`票库已更新（${pulled.reply} 张）`)
  }

  const pull = () => inTurn('pull', takeLists)

  /** In nobody's way: what somebody asks for meanwhile doesn't wait for it, and brings newer lists. */
  async function pullUnasked(): Promise<void> {
    const own = (turn = turn.then(() => {}))
    await own
    try {
      await renewLists(own)
      await loadOnSale()
    } catch {
      // The lists of the last time serve on.
    }
    refresh()
  }

  /** Only a reply that says what became of the records lets them go. */
  async function sendRecords(items: readonly OfflineTx[]): Promise<OfflineUploadReply> {
    const reply: Partial<OfflineUploadReply> | null = await deviceOfflineApi.upload({
      deviceId: deviceId.value,
      items,
    })
    const { accepted, duplicated = 0, pending = 0 } = reply ?? {}
    if (accepted === undefined) throw new Error('The service did not say what became of the records.')
    return { accepted, duplicated, pending }
  }

  const upload = () =>
    inTurn('upload', async () => {
      const items = loadTx()
      if (!items.length) return
      const sent = await attempt(() => sendRecords(items), '补传失败')
      if (!sent) return
      const { accepted, duplicated, pending } = sent.reply
      uploaded.value = `补传完成：入库 ${accepted} 条 / 重复 ${duplicated} 条 / 待裁决 ${pending} 条`
      await attempt(() => removeTx(items), '本地流水未能清除，可再次同步')
      refresh()
      await takeLists()
    })

  function onNetwork(): void {
    const was = online.value
    online.value = navigator.onLine
    if (was || !online.value) return
    void (records.value.length ? upload() : pullUnasked())
  }

  // The next day has tickets and an allowance of its own.
  watch(useToday(), pullUnasked)
  useInterval(pullUnasked, PULL_EVERY_MS)

  onMounted(() => {
    window.addEventListener('online', onNetwork)
    window.addEventListener('offline', onNetwork)
    if (online.value) void pull()
  })
  onScopeDispose(() => {
    window.removeEventListener('online', onNetwork)
    window.removeEventListener('offline', onNetwork)
  })

  return reactive({
    ...{ online, devices, device, deviceId, userId, types, quotas, records, working, checking, uploaded },
    ...{ refresh, reprice, choose, pull, upload },
  })
}
