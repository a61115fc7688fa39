/* The permission points that roles have, and the permission codes that follow from them. */
import { PERMISSIONS, type Permission, type PermissionPoint } from '../../src/core/records/permissions'
import type { PermissionNode } from '../../src/core/records/roles'

export type { Permission }

interface NumberedPoint extends PermissionNode {
  id: number
  /** Other points that a role must also have for this point's code to count. */
  needs: number[]
}

/** All permission points as a flat list, numbered in the order of the tree. */
export const permissionPoints = numbered(PERMISSIONS)

function numbered(tree: PermissionPoint[], parentId = 0, previousId = 0): NumberedPoint[] {
  const points: NumberedPoint[] = []
  for (const { children, ...rest } of tree) {
    const id = previousId + points.length + 1
    const inside = numbered(children, id, id)
    // The code of a section opens all of its pages, so a role needs all points inside it.
    const isSection = children.some(({ type }) => type === 'menu')
    points.push({ ...rest, id, parentId, needs: isSection ? inside.map((one) => one.id) : [] }, ...inside)
  }
  return points
}

/** The permission codes that a role's points give. */
export function codesFor(ids: readonly number[]): string[] {
  const held = new Set(ids)
  const counting = permissionPoints.filter(
    ({ id, needs }) => held.has(id) && needs.every((one) => held.has(one)),
  )
  return [...new Set(counting.map(({ code }) => code))]
}

/** The points for some permission codes, together with their parents in the tree. */
export function pointsFor(codes: readonly Permission[]): number[] {
  const wantedCodes = new Set<string>(codes)
  const held = new Set(permissionPoints.filter(({ code }) => wantedCodes.has(code)).map(({ id }) => id))
  for (const { id, parentId } of [...permissionPoints].reverse()) if (held.has(id)) held.add(Number(parentId))
  held.delete(0)
  return [...held]
}
