import { onMounted, shallowRef, type Ref } from 'vue'
import { loadSettings, type Settings } from '../settings'

/** The deployment's settings; undefined until they are loaded, which starts after the screen is shown. */
export function useSettings(): Readonly<Ref<Settings | undefined>> {
  const settings = shallowRef<Settings>()
  onMounted(async () => {
    settings.value = await loadSettings()
  })
  return settings
}
