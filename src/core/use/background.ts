import { computed, shallowRef } from 'vue'
import { uiBackgroundApi } from '@/core/api/backgrounds'
import { cssUrl } from '@/core/lib/link'
import type { Surface, SurfaceBackground } from '@/core/records/backgrounds'
import '@/core/ui/background.css'

/** The last loaded backgrounds. A screen that opens again shows its background at once. */
const cache = new Map<Surface, SurfaceBackground>()

const usable = (background?: SurfaceBackground | null) =>
  background?.enabled && background.url ? background : undefined

/** Takes effect when the surface is shown the next time. */
export function setCached(surface: Surface, background?: SurfaceBackground | null): void {
  const picture = usable(background)
  if (picture) cache.set(surface, picture)
  else cache.delete(surface)
}

/**
 * The tenant's background picture for a surface, such as the admin console. The surface's root element needs `style`,
 * and the class `has-background` while `bg` is set.
 */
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
