import { ecVisitorApi } from '@/core/api/ec/visitors'
import type { VisitedThing } from '@/core/records/ec/visitors'
import { useAuthStore } from '@/core/session/auth'

/** Leaves a footprint of what a signed-in visitor looks at. Nobody waits for it, and a lost one isn't missed. */
export function noteVisit(thing: VisitedThing): void {
  if (useAuthStore().isLogin) ecVisitorApi.recordFootprint(thing).catch(() => {})
}
