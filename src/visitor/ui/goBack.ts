import { useRouter } from 'vue-router'

/** Returns a function that opens the previous page, or `home` after a link from outside. */
export function useGoBack(home: string) {
  const router = useRouter()
  return () => (router.options.history.state.back ? router.back() : router.push(home))
}
