import type { Permission } from '@/core/records/permissions'
import { ADMIN_MENU, AGENCY_MENU } from '../admin/menus'
import { EC_ADMIN_MENU } from '../ec-admin/menu'
import { permittedMenu, type MenuEntry } from './menu'

/** Removes the links to other consoles: the permission for such a link doesn't include any page of that console. */
const withoutLinks = (menu: MenuEntry[], console: string) =>
  menu.filter((entry) => !('path' in entry) || entry.path.startsWith(console))

const MENUS = [...withoutLinks(ADMIN_MENU, '/admin/'), ...AGENCY_MENU, ...EC_ADMIN_MENU]

/** The first page for which the user has a permission, in all menus or in one. Pages that need none are ignored. */
export const firstPage = (hasPerm: (code: Permission) => boolean, menu = MENUS): string | undefined =>
  permittedMenu(menu, hasPerm)
    .flatMap((entry) => ('path' in entry ? entry : entry.children))
    .find(({ perm }) => perm)?.path
