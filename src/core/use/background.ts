import { computed, shallowRef } from 'vue'
import { uiBackgroundApi } from '@/core/api/backgrounds'
import { cssUrl } from '@/core/lib/link'
import type { Surface, SurfaceBackground } from '@/core/records/backgrounds'
import '@/core/ui/background.css'

/** The last known backgrounds, so that a surface that is shown again starts with its own. */
const cache = new Map<Surface, SurfaceBackground>()

const usable = (background?: SurfaceBackground | null) =>
  background?.enabled && background.url ? background : undefined

/** Takes effect the next time the surface is shown. */
export function setCached(surface: Surface, background?: SurfaceBackground | null): void {
  const found = usable(background)
  if (found) cache.set(surface, found)
  else cache.delete(surface)
}

/** The tenant's picture behind a surface: `style` and, while `bg` is set, the class `has-background` go to its root. */
export function useBackground(surface: Surface) {
  const bg = shallowRef(cache.get(surface))

  const style = computed(
    () =>
      bg.value && {
        '--tp-bg-image': cssUrl(bg.value.url),
        '--tp-bg-opacity': String((bg.value.opacity ?? 100) / 100),
      },
  )

  async function load(): Promise<void> {
    setCached(surface, await uiBackgroundApi.get(surface).catch(() => null))
    bg.value = cache.get(surface)
  }

  void load()

  return { bg, style, load }
}
