import { computed, ref } from 'vue'
import { ecNearbyApi } from '@/core/api/ec/nearby'
import { currentPosition } from '@/core/lib/position'
import { useLoad, type Load } from '@/visitor/ui'
import { savePosition, type Position } from '../shared/nearby/lastPosition'

const LOCATE_TIMEOUT_MS = 6000

/** The stores sorted by distance, or by rating if the device can't be located. */
export function useNearbyStores() {
  const isLocating = ref(false)
  let devicePosition: Position | undefined
  const { data: categories, reload: loadCategories } = useLoad(() => ecNearbyApi.categories(), {
    initial: [],
    immediate: false,
  })
  const {
    data: list,
    busy,
    failure,
    reload,
  } = useLoad(
    async () => {
      const isSortedByDistance = !!devicePosition
      const loadedStores = await ecNearbyApi.list({ ...devicePosition, page: 1, size: 100 })
      return { stores: loadedStores, isSortedByDistance }
    },
    { initial: { stores: [], isSortedByDistance: false }, immediate: false, failed: '加载周边商家失败' },
  )
  const stores = computed(() => list.value.stores)
  /** Loaded together with the stores: after a failed load, both stay as they were. */
  const isSortedByDistance = computed(() => list.value.isSortedByDistance)

  async function findPosition(): Promise<Position | undefined> {
    if (!navigator.geolocation) return undefined
    // The browser's own timeout starts only after the user has answered its permission question.
    const place = await Promise.race([
      currentPosition({ timeout: LOCATE_TIMEOUT_MS, maximumAge: 300_000 }),
      new Promise<void>((resolve) => setTimeout(resolve, LOCATE_TIMEOUT_MS)),
    ])
    return place ? { lat: place.latitude, lng: place.longitude } : undefined
  }

  function loadAll(): Promise<void> {
    if (!categories.value.length) void loadCategories()
    return reload()
  }

  async function locate(): Promise<void> {
    isLocating.value = true
    devicePosition = await findPosition()
    if (devicePosition) savePosition(devicePosition)
    isLocating.value = false
    await loadAll()
  }

  void locate()

  const load: Load = {
    busy: computed(() => busy.value || (isLocating.value && !stores.value.length)),
    failure,
    reload: loadAll,
  }
  return { stores, categories, load, isLocating, isSortedByDistance, locate }
}
