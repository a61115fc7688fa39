/*
 * Keeps each visitor's favourites and footprints, with routes to add, list and delete them. Two
 * generic helpers serve both tables. They are given a table that is already limited to the caller,
 * so they don't look at userId themselves.
 */
import {
  TARGET_TYPES,
  type FavoriteItem,
  type FootprintItem,
  type VisitedItem,
} from '../../../src/core/records/ec/visitors'
import { signedIn, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { idText, oneOf, optional, text, type Fields } from '../../core/input'
import { listOf } from '../../core/lists'
import { ownRecords } from '../../core/ownRecords'
import { records, type Table } from '../../core/world'

type Own<T> = T & { userId: number }

const myFavourites = ownRecords(records<Own<FavoriteItem>>('favoriteId'))
const myFootprints = ownRecords(records<Own<FootprintItem>>('footprintId'))

/**
 * Title and cover are stored with the entry, so a list can show them without looking up the item.
 */
const itemFields: Fields<VisitedItem> = {
  targetType: oneOf(TARGET_TYPES),
  targetId: idText,
  title: optional(text(120), ''),
  coverImage: optional(text(300), null),
}

type Filter = Partial<Pick<VisitedItem, 'targetType' | 'targetId'>>

/** Removes the entries of the given type and id, or all entries if neither is given. */
function removeMatching<T extends Own<VisitedItem>>(table: Table<T>, { targetType, targetId }: Filter): void {
  // A missing value places no limit. A type alone fits all entries of that type, an id alone fits
  // that id in all types.
  const fits = (one: T) =>
    (!targetType || one.targetType === targetType) && (!targetId || one.targetId === targetId)
  // The table names its own id field, so the same loop works for favoriteId and footprintId.
  for (const one of table.where(fits)) table.remove(one[table.key])
}

/** Keeps one entry per item. A repeated one replaces it and becomes the newest. */
function addOnce<T extends Own<VisitedItem>>(table: Table<T>, call: Call, time: Partial<T>): void {
  // Reading comes before removing, so that refused input doesn't cost the visitor the existing
  // entry.
  const fields = call.read(itemFields)
  // Only type and id decide what is removed; an entry with a changed title is still replaced.
  removeMatching(table, fields)
  table.add({ ...time, ...fields } as Partial<T>)
}

/**
 * Deleting a favourite needs both type and id, so leaving them out can't clear the list. For
 * footprints both are optional, and a request without them removes all.
 */
export const visitedItemArea: Area = signedIn({
  'GET /api/v1/ec/favorite/list': listOf(myFavourites, { filterBy: ['targetType'] }),
  'POST /api/v1/ec/favorite': (call) => addOnce(myFavourites(call), call, { createTime: call.scope.time() }),
  'DELETE /api/v1/ec/favorite': (call) =>
    removeMatching(myFavourites(call), call.read({ targetType: oneOf(TARGET_TYPES), targetId: idText })),

  'GET /api/v1/ec/footprint/list': listOf(myFootprints, { filterBy: ['targetType'] }),
  'POST /api/v1/ec/footprint': (call) => addOnce(myFootprints(call), call, { browseTime: call.scope.time() }),
  'DELETE /api/v1/ec/footprint': (call) =>
    removeMatching(
      myFootprints(call),
      call.read<Filter>({ targetType: optional(oneOf(TARGET_TYPES)), targetId: optional(idText) }),
    ),
})
