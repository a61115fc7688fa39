import type { PermissionNode } from '@/core/records/roles'

export interface PermissionBranch extends Pick<PermissionNode, 'name' | 'code' | 'type'> {
  id: string
  children: PermissionBranch[]
}

/** Keeps the order of the catalogue. A point whose parent is missing goes to the top level. */
export function treeOf(catalogue: readonly PermissionNode[]): PermissionBranch[] {
  const branches = new Map<string, PermissionBranch>()
  for (const { id, name, code, type } of catalogue) {
    branches.set(String(id), { id: String(id), name, code, type, children: [] })
  }
  const top: PermissionBranch[] = []
  for (const { id, parentId } of catalogue) {
    const siblings = branches.get(String(parentId))?.children ?? top
    siblings.push(branches.get(String(id))!)
  }
  return top
}

/** IDs of the points without children. Only these can be selected; the state of a branch follows from them. */
export const leavesOf = (tree: readonly PermissionBranch[]): string[] =>
  tree.flatMap(({ id, children }) => (children.length ? leavesOf(children) : id))

type SelectionState = 'whole' | 'part' | 'none'

/** Returns the IDs of all points that are selected as a whole, and of the branches that are selected in part. */
export function selectionOf(tree: readonly PermissionBranch[], selectedLeaves: ReadonlySet<string>) {
  const selection = { whole: [] as string[], part: [] as string[] }

  function stateOf({ id, children }: PermissionBranch): SelectionState {
    if (!children.length) return selectedLeaves.has(id) ? 'whole' : 'none'
    const [first, ...others] = children.map(addToSelection)
    return others.every((state) => state === first) ? first! : 'part'
  }

  function addToSelection(point: PermissionBranch): SelectionState {
    const state = stateOf(point)
    if (state !== 'none') selection[state].push(point.id)
    return state
  }

  tree.forEach(addToSelection)
  return selection
}

export function matchesFilter(
  text: string,
  { name, code }: Pick<PermissionBranch, 'name' | 'code'>,
): boolean {
  const wanted = text.trim().toLowerCase()
  return `${name}\n${code}`.toLowerCase().includes(wanted)
}
