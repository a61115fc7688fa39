/*
 * Records which things a user has looked at, and lists or clears those records. Each handler
 * selects its rows through one filter on the caller's user id, so a request reads and removes only
 * the caller's own footprints. The table starts empty.
 */
import type { FootprintItem, FootprintRecord } from '../../src/core/records/ec/visitors'
import type { Area, Call } from '../core/call'
import { records } from '../core/world'

interface Footprint extends FootprintItem {
  userId: number
}

const footprints = records<Footprint>('footprintId', () => [])

const mine = ({ scope, user, query }: Call): Footprint[] =>
  footprints(scope).where(
    (one) => one.userId === user.userId && (!query.targetType || one.targetType === query.targetType),
  )

export const visitorArea: Area = {
  /** One footprint for each thing; looking again makes it the newest. */
  'POST /api/v1/ec/footprint': (call) => {
    const { scope, user, body } = call
    const { targetType, targetId, title, coverImage } = body<FootprintRecord>()
    for (const one of mine(call)) {
      // Ids are compared as text, so 12 and '12' are the same thing and the older row goes.
      if (one.targetType === targetType && String(one.targetId) === String(targetId)) {
        footprints(scope).remove(one.footprintId)
      }
    }
    footprints(scope).add({
      userId: user.userId,
      targetType,
      targetId,
      title,
      coverImage,
      browseTime: scope.time(),
    })
  },

  'GET /api/v1/ec/footprint/list': (call) => mine(call).reverse(),

  'DELETE /api/v1/ec/footprint': (call) => {
    // A targetType in the query limits the deletion to that type; without one, all the caller's
    // footprints go.
    for (const { footprintId } of mine(call)) footprints(call.scope).remove(footprintId)
  },
}
