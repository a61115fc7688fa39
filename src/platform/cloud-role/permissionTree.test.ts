/*
 * Checks the pure functions behind the permission dialog on one small tree, without rendering
 * anything.
 */
import { expect, it } from 'vitest'
import { matchesFilter, leavesOf, selectionOf, treeOf } from './permissionTree'

const point = (id: number, parentId: number | null, code: string) => ({
  id,
  parentId,
  code,
  name: `点 ${id}`,
  type: 'menu',
})
/**
 * Point 1 contains 2 and 5, and 2 contains 3 and 4. The parents 0, 99 and null don't exist, so 1,
 * 6 and 7 are at the top.
 */
const tree = treeOf([
  point(1, 0, 'menu:ticket'),
  point(2, 1, 'menu:ticket:type'),
  point(3, 2, 'ticket:type:edit'),
  point(4, 2, 'ticket:channel:auth'),
  point(5, 1, 'menu:ticket:shift'),
  point(6, 99, 'its parent is gone'),
  point(7, null, 'menu:report'),
])

it('builds a tree, and keeps points without their parent at the top', () => {
  expect(tree.map(({ id }) => id)).toEqual(['1', '6', '7'])
  expect(leavesOf(tree)).toEqual(['3', '4', '5', '6', '7'])
})

// Children come before their parent in both lists. With 3 and 4 selected, 2 is whole, but 5 is not
// selected, so 1 is only a part.
it.each([
  ['nothing', [], [], []],
  ['one button of a page', ['3'], ['3'], ['2', '1']],
  ['a whole page', ['3', '4'], ['3', '4', '2'], ['1']],
  ['a section', ['3', '4', '5'], ['3', '4', '2', '5', '1'], []],
])('saves %s with its parent branches', (_, leaves, whole, part) => {
  expect(selectionOf(tree, new Set(leaves))).toEqual({ whole, part })
})

it('finds a point by name or code, ignoring case', () => {
  const [ticket] = tree
  expect(['MENU:TICKET', ' 点 1', '报表'].map((text) => matchesFilter(text, ticket!))).toEqual([
    true,
    true,
    false,
  ])
})
