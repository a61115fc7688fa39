import { useRouter } from 'vue-router'
import { useAuthStore } from './auth'

/** Returns a function that tells whether the user may open a page. Used to hide links to all other pages. */
export function useMayOpen(): (path: string) => boolean {
  const { hasPerm } = useAuthStore()
  const router = useRouter()
  return (path) => hasPerm(router.resolve(path).meta.perm ?? [])
}
