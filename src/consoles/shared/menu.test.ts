/*
 * Checks which entries `permittedMenu` leaves to users with certain permissions, and that the icon
 * modules cover the menus. It uses the real menus, so a new entry without `perm` changes several
 * expected lists.
 */
import { describe, expect, it } from 'vitest'
import * as adminIcons from '../admin/icons'
import { ADMIN_MENU, AGENCY_MENU, CLOUD_MENU } from '../admin/menus'
import * as commerceIcons from '../ec-admin/icons'
import { EC_ADMIN_MENU } from '../ec-admin/menu'
import { permittedMenu, type MenuEntry } from './menu'

/**
 * Gives a plain entry as its title and a group as an array, with its own title first and those of
 * its permitted children after it.
 */
const titlesFor = (menu: MenuEntry[], ...codes: string[]) =>
  permittedMenu(menu, (code) => codes.includes(code)).map((entry) =>
    'path' in entry ? entry.title : [entry.title, ...entry.children.map(({ title }) => title)],
  )

describe('the menu of a user with', () => {
  // Groups have no `perm` of their own. That is why 'menu:ticket' opens nothing here, and a group
  // appears only through a permitted child.
  it.each([
    ['no permission', ADMIN_MENU, [], ['功能模块', '账号与权限']],
    ['the permission of a group only', ADMIN_MENU, ['menu:ticket'], ['功能模块', '账号与权限']],
    [
      'the permission of one entry of a group',
      ADMIN_MENU,
      ['menu:order:refund'],
      [['订单中心', '退票管理'], '功能模块', '账号与权限'],
    ],
    ['no permission in the agency console', AGENCY_MENU, [], ['账号与权限']],
    [
      'the permission for refunds in the commerce console',
      EC_ADMIN_MENU,
      ['ec:order:refund'],
      [['订单中心', '退订审核']],
    ],
    [
      'the permission for reports in the commerce console',
      EC_ADMIN_MENU,
      ['ec:report:view'],
      ['数据看板', '票务集成'],
    ],
  ])('%s contains only the permitted entries', (_, menu, codes, expected) => {
    expect(titlesFor(menu, ...codes)).toEqual(expected)
  })
})

it('all icons of the menus are loaded with them, so that no menu loads the whole icon set', () => {
  const iconsOf = (menu: MenuEntry[]): string[] =>
    menu.flatMap((entry) => [entry.icon, ...('children' in entry ? iconsOf(entry.children) : [])])
  // Compares icon names with the export names of the module, so an icon must be exported under
  // exactly the name used in the menu.
  const missing = (menus: MenuEntry[], icons: object) => iconsOf(menus).filter((name) => !(name in icons))

  expect(missing([...ADMIN_MENU, ...AGENCY_MENU, ...CLOUD_MENU], adminIcons)).toEqual([])
  expect(missing(EC_ADMIN_MENU, commerceIcons)).toEqual([])
})
