import { onScopeDispose, readonly, ref } from 'vue'

const DESIGN_SIZE = { width: 1920, height: 1080 }
/** Minimum scale, so that texts stay readable in small windows. */
const MIN_SCALE = 0.7

const currentScale = () =>
  Math.max(MIN_SCALE, Math.min(innerWidth / DESIGN_SIZE.width, innerHeight / DESIGN_SIZE.height))

/** Scale of the page relative to a screen of 1920 × 1080, so that it looks the same on a laptop and in 4K. */
export function useWallScale() {
  const scale = ref(currentScale())
  const update = () => {
    scale.value = currentScale()
  }
  addEventListener('resize', update)
  onScopeDispose(() => removeEventListener('resize', update))
  return readonly(scale)
}
