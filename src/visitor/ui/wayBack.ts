import { useRouter } from 'vue-router'

/** To the page before; to `home` for a visitor who came here directly, from a link. */
export function useWayBack(home: string) {
  const router = useRouter()
  return () => (router.options.history.state.back ? router.back() : router.push(home))
}
