import { realnameApi } from '@/core/api/travellers'
import type { RealnameVisitor } from '@/core/records/travellers'
import { useAuthStore } from '@/core/session/auth'
import { useLoad } from '@/visitor/ui'

/** Loads the visitor's saved travellers. A guest has none. */
export function useSavedTravellers() {
  const auth = useAuthStore()
  return useLoad<RealnameVisitor[]>(() => realnameApi.myVisitors(auth.userId!), {
    initial: [],
    failed: '加载出行人失败',
    immediate: auth.isLogin,
  })
}
