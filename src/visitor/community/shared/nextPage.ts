import { useRoute, useRouter } from 'vue-router'

/** Opens the page that follows a form, unless the user has left the form before the response. */
export function useNextPage() {
  const router = useRouter()
  const { path } = useRoute()
  return async (next: string) => {
    if (router.currentRoute.value.path === path) await router.replace(next)
  }
}
