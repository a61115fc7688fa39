/*
 * Handles the favourites and footprints of signed-in users. A handler takes the caller's table,
 * reads the input and passes both to a helper that knows nothing of the kind of table. Adding is a
 * removal followed by an insertion, which is what keeps a thing from appearing twice.
 */
import {
  TARGET_TYPES,
  type FavoriteItem,
  type FootprintItem,
  type VisitedThing,
} from '../../../src/core/records/ec/visitors'
import { signedIn, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { key, oneOf, optional, text, type Fields } from '../../core/input'
import { listOf } from '../../core/kept'
import { own } from '../../core/own'
import { records, type Table } from '../../core/world'

type Own<T> = T & { userId: number }

const myFavourites = own(records<Own<FavoriteItem>>('favoriteId'))
const myFootprints = own(records<Own<FootprintItem>>('footprintId'))

/**
 * Both tables accept the same input. A missing title becomes '' and a missing cover null, so a
 * stored entry has a value for each.
 */
const thing: Fields<VisitedThing> = {
  targetType: oneOf(TARGET_TYPES),
  targetId: key,
  title: optional(text(120), ''),
  coverImage: optional(text(300), null),
}

type Named = Partial<Pick<VisitedThing, 'targetType' | 'targetId'>>

/** What fits the given kind and number; everything when none is given. */
function forget<T extends Own<VisitedThing>>(table: Table<T>, { targetType, targetId }: Named): void {
  // Both halves must hold. When one value is missing its half is true for all entries, and with
  // neither given the whole table fits.
  const fits = (one: T) =>
    (!targetType || one.targetType === targetType) && (!targetId || one.targetId === targetId)
  // The name of the id field differs between the two tables, so it comes from table.key.
  for (const one of table.where(fits)) table.remove(one[table.key])
}

/** One entry for each thing, however often it comes; the last time makes it the newest. */
function keepOnce<T extends Own<VisitedThing>>(table: Table<T>, call: Call, time: Partial<T>): void {
  // If the input is refused here, forget hasn't run yet and the earlier entry survives.
  const fields = call.read(thing)
  forget(table, fields)
  // The time field is the one part that differs by table: createTime for favourites, browseTime
  // for footprints.
  table.add({ ...time, ...fields } as Partial<T>)
}

/**
 * The two DELETE routes differ on purpose in their input: a favourite must be named by type and
 * id, while footprints can also be cleared by type or all at once.
 */
export const visitedThingArea: Area = signedIn({
  'GET /api/v1/ec/favorite/list': listOf(myFavourites, { same: ['targetType'] }),
  'POST /api/v1/ec/favorite': (call) => keepOnce(myFavourites(call), call, { createTime: call.scope.time() }),
  'DELETE /api/v1/ec/favorite': (call) =>
    forget(myFavourites(call), call.read({ targetType: oneOf(TARGET_TYPES), targetId: key })),

  'GET /api/v1/ec/footprint/list': listOf(myFootprints, { same: ['targetType'] }),
  'POST /api/v1/ec/footprint': (call) =>
    keepOnce(myFootprints(call), call, { browseTime: call.scope.time() }),
  'DELETE /api/v1/ec/footprint': (call) =>
    forget(
      myFootprints(call),
      call.read<Named>({ targetType: optional(oneOf(TARGET_TYPES)), targetId: optional(key) }),
    ),
})
