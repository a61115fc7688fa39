import { onScopeDispose, readonly, ref } from 'vue'

const DESIGNED = { width: 1920, height: 1080 }
/** On smaller windows the texts would be too small to read. */
const SMALLEST = 0.7

const scaleNow = () =>
  Math.max(SMALLEST, Math.min(innerWidth / DESIGNED.width, innerHeight / DESIGNED.height))

/** How large the wall is drawn, against a screen of 1920 × 1080: the same picture on a laptop and in 4K. */
export function useWallScale() {
  const scale = ref(scaleNow())
  const follow = () => {
    scale.value = scaleNow()
  }
  addEventListener('resize', follow)
  onScopeDispose(() => removeEventListener('resize', follow))
  return readonly(scale)
}
