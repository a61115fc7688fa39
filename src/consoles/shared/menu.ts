import type { Permission } from '@/core/records/permissions'

interface MenuLeaf {
  title: string
  path: string
  icon: string
  /** Without it, all users see the entry. */
  perm?: Permission
}

export interface MenuGroup {
  title: string
  icon: string
  children: MenuLeaf[]
}

export type MenuEntry = MenuLeaf | MenuGroup

/** The entries that the user may open. A group without any such entry is left out. */
export function permittedMenu(
  menu: readonly MenuEntry[],
  hasPerm: (code: Permission) => boolean,
): MenuEntry[] {
  const mayOpen = ({ perm }: MenuLeaf) => !perm || hasPerm(perm)
  return menu.flatMap((entry) => {
    if ('path' in entry) return mayOpen(entry) ? entry : []
    const children = entry.children.filter(mayOpen)
    return children.length ? { ...entry, children } : []
  })
}
