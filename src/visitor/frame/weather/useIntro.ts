import { onScopeDispose, watch } from 'vue'
import { useRoute } from 'vue-router'
import { isDialogOpen } from '@/visitor/ui/modal'
import { intro } from './intro'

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

/** Plays the greeting on the first arrival at the home page, once the visitor is done with what they opened by then. */
export function useIntro(): void {
  const route = useRoute()
  let timer: ReturnType<typeof setTimeout> | undefined

  watch(
    () => route.path,
    (path) => {
      clearTimeout(timer)
      if (intro.value === 'due') intro.value = undefined
      if (path === HOME && isFirstArrival()) timer = setTimeout(() => (intro.value = 'due'), DELAY_MS)
    },
    { immediate: true },
  )
  watch(
    () => intro.value === 'due' && !isDialogOpen(),
    (isTime) => {
      if (isTime) intro.value = 'playing'
    },
  )
  onScopeDispose(() => {
    clearTimeout(timer)
    intro.value = undefined
  })
}
