import { onMounted, shallowRef, type Ref } from 'vue'
import { loadSettings, type Settings } from '../settings'

/** The deployment's settings. They are asked for once the screen shows, and undefined until they are there. */
export function useSettings(): Readonly<Ref<Settings | undefined>> {
  const settings = shallowRef<Settings>()
  onMounted(async () => {
    settings.value = await loadSettings()
  })
  return settings
}
