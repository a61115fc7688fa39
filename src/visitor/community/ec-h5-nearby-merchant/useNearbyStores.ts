import { ref } from 'vue'
import { ecNearbyApi } from '@/core/api/ec/nearby'
import { currentPosition } from '@/core/lib/position'
import { useLoad } from '@/visitor/ui'
import { keepPosition, type Position } from '../shared/nearby/lastPosition'

const PATIENCE_MS = 6000

/** The stores around the device, the nearest first; where it can't be found, the best first. */
export function useNearbyStores() {
  const locating = ref(false)
  const here = ref<Position>()
  const { data: categories, reload: loadCategories } = useLoad(() => ecNearbyApi.categories(), {
    initial: [],
    immediate: false,
  })
  const {
    data: stores,
    busy,
    failure,
    reload,
  } = useLoad(() => ecNearbyApi.list({ ...here.value, page: 1, size: 100 }), {
    initial: [],
    immediate: false,
    failed: '加载周边商家失败',
  })

  async function findDevice(): Promise<Position | undefined> {
    if (!navigator.geolocation) return undefined
    // The browser's own time doesn't run as long as its question stands.
    const found = await Promise.race([
      currentPosition({ timeout: PATIENCE_MS, maximumAge: 300_000 }),
      new Promise<void>((end) => setTimeout(end, PATIENCE_MS)),
    ])
    return found ? { lat: found.latitude, lng: found.longitude } : undefined
  }

  function load(): Promise<void> {
    if (!categories.value.length) void loadCategories()
    return reload()
  }

  async function locate(): Promise<void> {
    locating.value = true
    here.value = await findDevice()
    if (here.value) keepPosition(here.value)
    locating.value = false
    await load()
  }

  void locate()

  return { stores, categories, busy, failure, load, locating, here, locate }
}
