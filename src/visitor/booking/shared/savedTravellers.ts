import { realnameApi } from '@/core/api/travellers'
import type { RealnameVisitor } from '@/core/records/travellers'
import { useAuthStore } from '@/core/session/auth'
import { useLoad } from '@/visitor/ui'

/** The travellers that the visitor has saved; none for a guest. */
export function useSavedTravellers() {
  const auth = useAuthStore()
  return useLoad<RealnameVisitor[]>(() => realnameApi.myVisitors(auth.userId!), {
    initial: [],
    failed: '加载出行人失败',
    immediate: auth.isLogin,
  })
}
