/*
 * Adds points from the rows of a sheet and reports the refused ones. Each row goes through the
 * form's field rules, with its own reading of status and cover, and then a check against known
 * places, before it is added.
 */
import { fromTable } from '../../../src/core/records/common'
import { POI_TYPES, type PoiImportResult, type ScenicPoi } from '../../../src/core/records/ec/guide'
import type { Call } from '../../core/call'
import { lines, importLines } from '../../core/imports'
import { fieldsFrom } from '../../core/input'
import { refuse } from '../../core/refusal'
import { ownPictureOrNone } from '../pictures'
import { guidePoints } from './pointBook'
import { point } from './pointFields'

const OFF = ['停用', '0', '否']

/** The sheet has the status as a word. Everything that doesn't mean "off" counts as on. */
const pointOfSheet = {
  ...point,
  coverImage: ownPictureOrNone,
  // A missing cell becomes '' and so gives 1; the number 0 matches as '0'.
  status: (written: unknown): 0 | 1 => (OFF.includes(String(written ?? '').trim()) ? 0 : 1),
}

type Place = Pick<ScenicPoi, 'name' | 'poiType' | 'longitude' | 'latitude'>

/**
 * Positions that agree to six decimals count as the same: 121.9459 and 121.9459001 both give
 * 121.945900. Only the name may contain a comma, so it stands last and can't blur the borders
 * between the parts.
 */
const placeOf = ({ name, poiType, longitude, latitude }: Place) =>
  [poiType, longitude.toFixed(6), latitude.toFixed(6), name].join()

/** Adds all valid rows. Existing points are refused, so that importing a file twice adds nothing. */
export function importPoints(call: Call): PoiImportResult {
  const { rows } = call.read({ rows: lines })
  const existingPlaces = new Set(guidePoints(call).all().map(placeOf))
  const refused = importLines(rows, (row) => {
    const fields = fieldsFrom({ ...row, name: row.poiName }, pointOfSheet, call)
    const place = placeOf(fields)
    if (existingPlaces.has(place)) refuse('已有同名、同类型、同位置的点位')
    guidePoints(call).add(fields)
    // Remembered only after the add, so a second equal row in the same file is refused, but a row
    // that failed doesn't block a later one.
    existingPlaces.add(place)
  })
  const failures = refused.map(({ item, ...where }) => ({
    ...where,
    poiName: String(item.poiName ?? ''),
    poiType: fromTable(POI_TYPES, String(item.poiType)) ?? String(item.poiType ?? ''),
  }))
  const { length: total } = rows
  return { total, success: total - failures.length, fail: failures.length, failures }
}
