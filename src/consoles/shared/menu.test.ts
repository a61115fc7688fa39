import { describe, expect, it } from 'vitest'
import * as adminIcons from '../admin/icons'
import { ADMIN_MENU, AGENCY_MENU, CLOUD_MENU } from '../admin/menus'
import * as commerceIcons from '../ec-admin/icons'
import { EC_ADMIN_MENU } from '../ec-admin/menu'
import { permittedMenu, type MenuEntry } from './menu'

const seenBy = (menu: MenuEntry[], ...codes: string[]) =>
  permittedMenu(menu, (code) => codes.includes(code)).map((entry) =>
    'path' in entry ? entry.title : [entry.title, ...entry.children.map(({ title }) => title)],
  )

describe('the menu of a user', () => {
  it.each([
    ['nobody in particular', ADMIN_MENU, [], ['功能模块', '账号与权限']],
    ['a group code alone', ADMIN_MENU, ['menu:ticket'], ['功能模块', '账号与权限']],
    [
      'one entry of a group',
      ADMIN_MENU,
      ['menu:order:refund'],
      [['订单中心', '退票管理'], '功能模块', '账号与权限'],
    ],
    ['a visitor of the agency console', AGENCY_MENU, [], ['账号与权限']],
    ['commerce: refunds only', EC_ADMIN_MENU, ['ec:order:refund'], [['订单中心', '退订审核']]],
    ['commerce: reports only', EC_ADMIN_MENU, ['ec:report:view'], ['数据看板', '票务集成']],
  ])('%s', (_, menu, codes, expected) => {
    expect(seenBy(menu, ...codes)).toEqual(expected)
  })
})

it('brings every icon that a menu names, so that none fetches the whole set', () => {
  const named = (menu: MenuEntry[]): string[] =>
    menu.flatMap((entry) => [entry.icon, ...('children' in entry ? named(entry.children) : [])])
  const missing = (menus: MenuEntry[], icons: object) => named(menus).filter((name) => !(name in icons))

  expect(missing([...ADMIN_MENU, ...AGENCY_MENU, ...CLOUD_MENU], adminIcons)).toEqual([])
  expect(missing(EC_ADMIN_MENU, commerceIcons)).toEqual([])
})
