import type { PermissionNode } from '@/core/records/roles'

export interface PermissionBranch extends Pick<PermissionNode, 'name' | 'code' | 'type'> {
  id: string
  children: PermissionBranch[]
}

/** In the catalogue's order. A point whose parent isn't there stands at the top. */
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

/** The points without others below them. Their ticks decide; a branch only shows what is ticked in it. */
export const leavesOf = (tree: readonly PermissionBranch[]): string[] =>
  tree.flatMap(({ id, children }) => (children.length ? leavesOf(children) : id))

/** The points that are held, and the branches of which a part is. */
export function ticksOf(tree: readonly PermissionBranch[], leaves: ReadonlySet<string>) {
  const ticks = { whole: [] as string[], part: [] as string[] }

  function visit({ id, children }: PermissionBranch): keyof typeof ticks | 'none' {
    const below = children.map(visit)
    const same = below.every((state) => state === below[0])
    const state = children.length ? (same ? below[0]! : 'part') : leaves.has(id) ? 'whole' : 'none'
    if (state !== 'none') ticks[state].push(id)
    return state
  }

  tree.forEach(visit)
  return ticks
}

export function isNamedLike(text: string, { name, code }: Pick<PermissionBranch, 'name' | 'code'>): boolean {
  const wanted = text.trim().toLowerCase()
  return `${name}\n${code}`.toLowerCase().includes(wanted)
}
