import { ecVisitorApi } from '@/core/api/ec/visitors'
import type { VisitedItem } from '@/core/records/ec/visitors'
import { useAuthStore } from '@/core/session/auth'

/** Saves a footprint for a signed-in visitor, in the background. A failure is ignored. */
export function saveFootprint(item: VisitedItem): void {
  if (useAuthStore().isLogin) ecVisitorApi.recordFootprint(item).catch(() => {})
}
