import { onScopeDispose, watch } from 'vue'
import { useRoute } from 'vue-router'
import { isDialogOpen } from '@/visitor/ui/modal'
import { intro } from './intro'

const HOME = '/ec/h5/home'
const PLAYED_KEY = 'tp_intro_played'
const DELAY_MS = 500

/** Stores that the intro has played. Returns false if it has already played in this browser session. */
function markAsPlayed(): boolean {
  try {
    if (sessionStorage.getItem(PLAYED_KEY)) return false
    sessionStorage.setItem(PLAYED_KEY, '1')
  } catch {
    // Without session storage, the intro plays each time the home page opens.
  }
  return true
}

/** Plays the intro when the home page opens for the first time, as soon as no dialog is open. */
export function useIntro(): void {
  const route = useRoute()
  let timer: ReturnType<typeof setTimeout> | undefined

  watch(
    () => route.path,
    (path) => {
      clearTimeout(timer)
      if (intro.value === 'due') intro.value = undefined
      if (path === HOME && markAsPlayed()) timer = setTimeout(() => (intro.value = 'due'), DELAY_MS)
    },
    { immediate: true },
  )
  watch(
    () => intro.value === 'due' && !isDialogOpen(),
    (canPlay) => {
      if (canPlay) intro.value = 'playing'
    },
  )
  onScopeDispose(() => {
    clearTimeout(timer)
    intro.value = undefined
  })
}
