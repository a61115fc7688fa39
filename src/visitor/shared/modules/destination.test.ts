/*
 * Runs rows of module fields through destinationOf and compares the whole result, so a page that
 * comes back as an outside address fails too. A row lists only the fields that matter to it; the
 * test body adds the key and the name.
 */
import { expect, it } from 'vitest'
import { destinationOf, type ServiceModule } from './destination'

const soon = { notice: '该服务即将开放，敬请期待' }
const productList = (code: string) => ({
  page: { path: '/ec/h5/product-list', query: { code, name: '露营烧烤' } },
})

// With both codes given, categoryCode wins: 'CAMP' reaches the query and 'X' is ignored. The
// lower-case 'page' matches because the type is upper-cased first.
it.each<[string, Partial<Record<'jumpType' | 'jumpTarget' | 'categoryCode', string>>, object]>([
  ['a page', { jumpType: 'page', jumpTarget: '/ec/h5/show?day=1' }, { page: '/ec/h5/show?day=1' }],
  ['a page without a path', { jumpType: 'PAGE' }, soon],
  ['a page of another site', { jumpType: 'PAGE', jumpTarget: '//example.org/a' }, soon],
  ['a category', { jumpType: 'CATEGORY', categoryCode: 'CAMP', jumpTarget: 'X' }, productList('CAMP')],
  ['a category in the target', { jumpType: 'CATEGORY', jumpTarget: 'CAMP' }, productList('CAMP')],
  ['no category', { jumpType: 'CATEGORY' }, { notice: '该服务暂未配置分类' }],
  [
    'an address',
    { jumpType: 'URL', jumpTarget: 'https://example.org/a' },
    { outside: 'https://example.org/a' },
  ],
  ['a script as address', { jumpType: 'URL', jumpTarget: 'javascript:alert(1)' }, soon],
  ['jump type NONE', { jumpType: 'NONE', jumpTarget: '/ec/h5/show' }, soon],
  ['no jump type', {}, soon],
])('destinationOf a module with %s', (_name, fields, destination) => {
  const module = { moduleKey: 'camp', moduleName: '露营烧烤', ...fields } as ServiceModule
  expect(destinationOf(module)).toEqual(destination)
})
