import { useRoute, useRouter } from 'vue-router'

/** To the page that follows a form, unless its visitor went on to another one before the answer came. */
export function useLeadOn() {
  const router = useRouter()
  const { path } = useRoute()
  return async (next: string) => {
    if (router.currentRoute.value.path === path) await router.replace(next)
  }
}
