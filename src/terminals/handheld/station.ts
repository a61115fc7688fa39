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
  setMissingUser,
  ticketsValidToday,
  loadQuota,
  loadTx,
  loadTypes,
  removeTx,
  savePulled,
  saveTypes,
  stringifyInChunks,
} from './handheldDb'
import { recordUnlistedEntries } from './offlineWork'

const DEVICE_KEY = 'tp_device_handheld'
const DAYS_AHEAD = 3
/** How often new tickets are pulled, so that they can be checked here when the network fails. */
const PULL_INTERVAL_MS = 5 * 60_000
/** This long after the last check, no visitor is waiting for a result. */
const IDLE_AFTER_MS = 500
const IDLE_CHECK_MS = 100
/** A pull waits no longer than this for a pause between visitors. On a slow network there may never be one. */
const MAX_IDLE_WAIT_MS = 5000

export type Station = ReturnType<typeof useStation>

/** State of the handheld: network, device, and the stored lists, which it pulls from and uploads to the service. */
export function useStation() {
  const { userId } = useAuthStore()
  try {
    setMissingUser(userId)
  } catch {
    // The storage is full. The records can still be uploaded.
  }
  const online = ref(navigator.onLine)
  const devices = shallowRef<Device[]>([])
  const device = shallowRef(storageGetJson<Device>(DEVICE_KEY) ?? undefined)
  const types = shallowRef(loadTypes())
  const quotas = shallowRef(loadQuota())
  const records = shallowRef(loadTx())
  const runningTask = ref<'pull' | 'upload'>()
  /** Number of checks that wait for a response. */
  const runningChecks = ref(0)
  /** Text about the last upload. */
  const uploadSummary = ref('')
  const deviceId = computed(() => device.value?.deviceId)
  const scope = getCurrentScope()!

  /** Reads the stored lists again. Call this after each change of them. */
  function refresh(): void {
    quotas.value = loadQuota()
    records.value = loadTx()
  }

  async function loadDevices(): Promise<void> {
    const all = await deviceApi.list({ type: 'handheld' }).catch(() => [])
    if (!all.length) return
    devices.value = all
    saveDevice(all.find((one) => String(one.deviceId) === String(deviceId.value)) ?? all[0]!)
  }

  /** Stores the device, because allowances and records need it also when the devices can't be loaded. */
  function saveDevice(newDevice: Device): void {
    device.value = newDevice
    storageSetJson(DEVICE_KEY, newDevice)
  }

  async function loadOnSale(): Promise<void> {
    try {
      const [area] = await scenicApi.scenics()
      if (!area) return
      const { scenicId } = area
      const [onSale, day] = await Promise.all([
        ticketTypeApi.onSale({ scenicId, channel: 'handheld' }),
        // If this fails, the last known limit is used. All types have the same one, so the first type's is taken.
        saleModeApi.current({ scenicId, date: formatDate() }).catch(() => types.value[0]),
      ])
      types.value = onSale
        .filter((type) => !isCardProduct(type))
        .map((type) => ({ ...type, perCertLimit: day?.perCertLimit }))
      saveTypes(types.value)
    } catch {
      // The last known types stay on sale.
    }
  }

  /** Corrects a price that has changed since the types were loaded. */
  function updatePrice(ticketTypeId: number, priceCent: Cents): void {
    types.value = types.value.map((type) =>
      type.ticketTypeId === ticketTypeId ? { ...type, priceCent, priceYuan: yuanOf(priceCent) } : type,
    )
  }

  /** Sets the device that the user has selected, and loads its tickets and allowances. */
  function choose(newDevice: Device): void {
    saveDevice(newDevice)
    void pull()
  }

  /** Resolves when the last pull or upload in the queue is finished. */
  let queue = Promise.resolve()

  /**
   * Runs pulls and uploads one after the other. A pull during an upload would count its records twice, or not at all.
   */
  function enqueue(kind: 'pull' | 'upload', work: () => Promise<unknown>): Promise<void> {
    const done = queue.then(async () => {
      if (!scope.active) return
      runningTask.value = kind
      try {
        await work()
      } finally {
        runningTask.value = undefined
      }
    })
    // After an error, the queue continues with the next one.
    queue = done.catch(() => {})
    return done
  }

  /** Time at which the last check started or ended. */
  let lastCheckAt = -Infinity
  watch(runningChecks, () => (lastCheckAt = performance.now()), { flush: 'sync' })

  /** Waits for a pause between two visitors, because storing long lists would delay the result of a check. */
  async function waitUntilIdle(): Promise<void> {
    const deadline = performance.now() + MAX_IDLE_WAIT_MS
    const isIdle = () => !runningChecks.value && performance.now() - lastCheckAt > IDLE_AFTER_MS
    while (!isIdle() && performance.now() < deadline)
      await new Promise((later) => setTimeout(later, IDLE_CHECK_MS))
  }

  /**
   * Loads and stores tickets and allowances, and returns the number of tickets. Only background pulls pass
   * `isReplaced`. They wait for pauses between visitors, and store nothing once `isReplaced` returns true.
   */
  async function loadLists(isReplaced?: () => boolean): Promise<number> {
    const isInBackground = !!isReplaced
    if (!devices.value.length) await loadDevices()
    const request = { deviceId: deviceId.value }
    if (!request.deviceId) throw new Error('The allowance can’t be loaded without a device.')
    if (isInBackground) await waitUntilIdle()
    const requestedAt = serviceNow()
    const startedAt = performance.now()
    const options = { isBackground: isInBackground }
    const [tickets, quotas] = await Promise.all([
      deviceOfflineApi.ticketSync({ ...request, days: DAYS_AHEAD }, options),
      deviceOfflineApi.quota(request, options),
    ])
    const store = async (storedTickets: readonly OfflineTicket[]) => {
      const text = await stringifyInChunks(storedTickets)
      if (isInBackground) await waitUntilIdle()
      if (!scope.active || isReplaced?.()) return
      savePulled(storedTickets, quotas, requestedAt, text)
      recordUnlistedEntries(startedAt)
    }
    // A browser can store some 23,000 tickets. On a holiday there may be room only for today's.
    await store(tickets).catch(() => store(ticketsValidToday(tickets)))
    return tickets.length
  }

  async function pullLists(): Promise<void> {
    // The types are loaded as well, so that offline sales have the current prices.
    const onSale = loadOnSale()
    const pulled = await attempt(() => loadLists(), '票库拉取失败，继续使用本地库', 'warning')
    await onSale
    refresh()
    if (pulled && scope.active) message.success(`票库已更新（${pulled.reply} 张）`)
  }

  const pull = () => enqueue('pull', pullLists)

  /**
   * Pulls the lists without messages. Pulls and uploads that the user starts meanwhile don't wait for it; they load
   * newer lists anyway.
   */
  async function pullInBackground(): Promise<void> {
    const position = queue.then(() => {})
    queue = position
    await position
    // True when another pull or upload was started after this one.
    const isReplaced = () => queue !== position
    try {
      await loadLists(isReplaced)
      await loadOnSale()
    } catch {
      // The last stored lists are still used.
    }
    refresh()
  }

  /** Uploads records. Throws if the response doesn't say that they were saved, so that they are not removed here. */
  async function sendRecords(items: readonly OfflineTx[]): Promise<OfflineUploadReply> {
    const reply: Partial<OfflineUploadReply> | null = await deviceOfflineApi.upload({
      deviceId: deviceId.value,
      items,
    })
    const { accepted, duplicated = 0, pending = 0 } = reply ?? {}
    if (accepted === undefined)
      throw new Error('The response to the upload has no number of accepted records.')
    return { accepted, duplicated, pending }
  }

  const upload = () =>
    enqueue('upload', async () => {
      const items = loadTx()
      if (!items.length) return
      const sent = await attempt(() => sendRecords(items), '补传失败')
      if (!sent) return
      const { accepted, duplicated, pending } = sent.reply
      uploadSummary.value = `补传完成：入库 ${accepted} 条 / 重复 ${duplicated} 条 / 待裁决 ${pending} 条`
      await attempt(() => removeTx(items), '本地流水未能清除，可再次同步')
      refresh()
      await pullLists()
    })

  function onNetwork(): void {
    const wasOnline = online.value
    online.value = navigator.onLine
    if (wasOnline || !online.value) return
    void (records.value.length ? upload() : pullInBackground())
  }

  // Each day has its own tickets and allowances.
  watch(useToday(), pullInBackground)
  useInterval(pullInBackground, PULL_INTERVAL_MS)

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
    online,
    devices,
    device,
    deviceId,
    userId,
    types,
    quotas,
    records,
    runningTask,
    runningChecks,
    uploadSummary,
    refresh,
    updatePrice,
    choose,
    pull,
    upload,
  })
}
