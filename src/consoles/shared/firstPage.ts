import { ADMIN_MENU, AGENCY_MENU } from '../admin/menus'
import { EC_ADMIN_MENU } from '../ec-admin/menu'
import { permittedMenu, type MenuEntry } from './menu'

/** Entries that lead from one console to another only say that it is there, not what may be done in it. */
const own = (menu: MenuEntry[], console: string) =>
  menu.filter((entry) => !('path' in entry) || entry.path.startsWith(console))

const MENUS = [...own(ADMIN_MENU, '/admin/'), ...AGENCY_MENU, ...EC_ADMIN_MENU]

/** The first page that somebody's rights open, of all or of one menu; what everybody may open doesn't count. */
export const firstPage = (hasPerm: (code: string) => boolean, menu = MENUS): string | undefined =>
  permittedMenu(menu, hasPerm)
    .flatMap((entry) => ('path' in entry ? entry : entry.children))
    .find(({ perm }) => perm)?.path
