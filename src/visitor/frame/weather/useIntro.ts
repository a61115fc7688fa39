import { onScopeDispose, watch } from 'vue'
import { useRoute } from 'vue-router'
import { isDialogOpen } from '@/visitor/ui/modal'
import { isIntroPlaying } from './introPlaying'

const HOME = '/ec/h5/home'
const PLAYED_KEY = 'tp_intro_played'
const DELAY_MS = 500

/** Says once in a visit that it is the first time. Without session storage each arrival is one. */
function isFirstArrival(): boolean {
  try {
    if (sessionStorage.getItem(PLAYED_KEY)) return false
    sessionStorage.setItem(PLAYED_KEY, '1')
  } catch {
    // The greeting comes again, which harms nobody.
  }
  return true
}

/** Plays the greeting on the first arrival at the home page, unless the visitor has opened something by then. */
export function useIntro(): void {
  const route = useRoute()
  let timer: ReturnType<typeof setTimeout> | undefined

  function stop() {
    clearTimeout(timer)
    isIntroPlaying.value = false
  }

  watch(
    () => route.path,
    (path) => {
      stop()
      if (path !== HOME || !isFirstArrival()) return
      timer = setTimeout(() => (isIntroPlaying.value = !isDialogOpen()), DELAY_MS)
    },
    { immediate: true },
  )
  onScopeDispose(stop)
}
