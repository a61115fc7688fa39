interface MenuLeaf {
  title: string
  path: string
  icon: string
  /** Without a code, everybody sees the entry. */
  perm?: string
}

export interface MenuGroup {
  title: string
  icon: string
  children: MenuLeaf[]
}

export type MenuEntry = MenuLeaf | MenuGroup

/** What the user may open, in the menu's order. A group stands or falls with its entries. */
export function permittedMenu(menu: readonly MenuEntry[], hasPerm: (code: string) => boolean): MenuEntry[] {
  const mayOpen = ({ perm }: MenuLeaf) => !perm || hasPerm(perm)
  return menu.flatMap((entry) => {
    if ('path' in entry) return mayOpen(entry) ? entry : []
    const children = entry.children.filter(mayOpen)
    return children.length ? { ...entry, children } : []
  })
}
