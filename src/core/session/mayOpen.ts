import { useRouter } from 'vue-router'
import { useAuthStore } from './auth'

/** Whether a page opens to its user: as in the menu, no way is offered that ends at a refusal. */
export function useMayOpen(): (path: string) => boolean {
  const { hasPerm } = useAuthStore()
  const router = useRouter()
  return (path) => hasPerm(router.resolve(path).meta.perm ?? [])
}
