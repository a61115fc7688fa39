import { computed, ref } from 'vue'
import { ecNearbyApi } from '@/core/api/ec/nearby'
import { currentPosition } from '@/core/lib/position'
import { useLoad, type Load } from '@/visitor/ui'
import { keepPosition, type Position } from '../shared/nearby/lastPosition'

const PATIENCE_MS = 6000

/** The stores around the device, the nearest first; where it can't be found, the best first. */
export function useNearbyStores() {
  const locating = ref(false)
  let here: Position | undefined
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
      const byDistance = !!here
      return { stores: await ecNearbyApi.list({ ...here, page: 1, size: 100 }), byDistance }
    },
    { initial: { stores: [], byDistance: false }, immediate: false, failed: '加载周边商家失败' },
  )
  const stores = computed(() => list.value.stores)
  /** Of the list that is shown, which a failed load leaves as it was. */
  const byDistance = computed(() => list.value.byDistance)

  async function findDevice(): Promise<Position | undefined> {
    if (!navigator.geolocation) return undefined
    // The browser's own time doesn't run as long as its question stands.
    const found = await Promise.race([
      currentPosition({ timeout: PATIENCE_MS, maximumAge: 300_000 }),
      new Promise<void>((end) => setTimeout(end, PATIENCE_MS)),
    ])
    return found ? { lat: found.latitude, lng: found.longitude } : undefined
  }

  function loadAll(): Promise<void> {
    if (!categories.value.length) void loadCategories()
    return reload()
  }

  async function locate(): Promise<void> {
    locating.value = true
    here = await findDevice()
    if (here) keepPosition(here)
    locating.value = false
    await loadAll()
  }

  void locate()

  const load: Load = {
    busy: computed(() => busy.value || (locating.value && !stores.value.length)),
    failure,
    reload: loadAll,
  }
  return { stores, categories, load, locating, byDistance, locate }
}
