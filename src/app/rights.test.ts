import { readdirSync, readFileSync } from 'node:fs'
import { describe, expect, it } from 'vitest'
import { callAs, openClient, passwordOf, screen, takeRight, waitFor } from '#testing'
import { permissionPoints, pointsFor, type Permission } from '#demo/accounts/permissions'
import { roles } from '#demo/accounts/roles'
import { secretOf, users } from '#demo/accounts/users'
import type { DemoService } from '#demo/index'
import { DEMO_TENANT_ID } from '#demo/core/world'
import { ADMIN_MENU } from '@/consoles/admin/menus'
import { EC_ADMIN_MENU } from '@/consoles/ec-admin/menu'
import { ticketTypeApi } from '@/core/api/tickets'

const FORBIDDEN = 4030

/** Somebody whose role, new to the client, has these rights and no others. */
function addGuide({ world: { platform } }: DemoService, ...rights: Permission[]): void {
  const role = { tenantId: DEMO_TENANT_ID, code: 'GUIDE', name: '讲解员', dataScope: 4 as const }
  roles(platform).add({ ...role, points: pointsFor(rights) })
  const account = { username: 'guide01', realName: '游一笑', phone: '13900010099', status: 1 }
  const secret = secretOf(platform, passwordOf('guide01'))
  users(platform).add({ ...account, ...secret, tenantId: DEMO_TENANT_ID, roleCode: 'GUIDE' })
}

const asGuide = (...rights: Permission[]) => ({
  as: 'guide01',
  prepare: ({ service }: { service: DemoService }) => addGuide(service, ...rights),
})

it('has a permission point for every right that a page, a menu or a button asks for', () => {
  // Read as files: the test runner remembers a pattern's matches, also those that were moved since.
  const sources = readdirSync('src', { recursive: true, encoding: 'utf8' })
    .filter((file) => /\.(ts|vue)$/.test(file) && !file.endsWith('.test.ts'))
    .map((file) => readFileSync(`src/${file}`, 'utf8'))
  // The native app's own words look alike.
  const code = /'(?!app:)[a-z]+(:[a-z]+)+'/g
  const asked = sources.flatMap((source) => source.match(code) ?? [])
  const known = new Set<string>(permissionPoints.map(({ code }) => `'${code}'`))
  expect([...new Set(asked)].filter((code) => !known.has(code))).toEqual([])
  expect(asked.length).toBeGreaterThan(80)
})

describe('a page', () => {
  /** The frame asks for it whatever page it holds. */
  const OF_THE_FRAME = '/api/v1/tenant/notice/pending'

  const pages = [...ADMIN_MENU, ...EC_ADMIN_MENU].flatMap((entry) =>
    'path' in entry ? entry : entry.children,
  )

  it.each(pages.filter(({ perm, path }) => perm && perm !== 'ec:menu' && path))(
    'needs no other right than its own, also for its main actions: $path',
    async ({ path, perm }) => {
      const refused: string[] = []
      let waiting = 0
      const { router } = await openClient(path, {
        as: 'guide01',
        prepare({ service }) {
          addGuide(service, perm as Permission)
          const answer = service.fetch
          service.fetch = async (request) => {
            waiting++
            const reply = await answer(request)
            const { pathname } = new URL(request.url)
            const isJson = reply.headers.get('content-type')?.includes('json')
            const { code } = isJson ? await reply.clone().json() : {}
            if (code === FORBIDDEN && pathname !== OF_THE_FRAME) refused.push(pathname)
            waiting--
            return reply
          }
        },
      })
      await waitFor(() => expect(document.querySelector('h1')).toBeTruthy())
      const settled = async () => {
        for (let quiet = 0; quiet < 3; quiet = waiting ? 0 : quiet + 1)
          await new Promise((r) => setTimeout(r, 20))
      }
      await settled()
      for (const button of document.querySelectorAll<HTMLElement>('main .el-button--primary:not(.is-link)')) {
        button.click()
        await settled()
      }
      expect(refused).toEqual([])
      expect(router.currentRoute.value.path).not.toBe('/403')
    },
  )
})

it('starts a new role at the first page that it opens, under its own name', async () => {
  const { router } = await openClient(
    '/start',
    asGuide('menu:team:review', 'menu:ticket:type', 'ec:theme:manage'),
  )
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/admin/ticket/type'))
  await screen.findByText('讲解员')
  await router.push('/admin/ticket/stock')
  expect(router.currentRoute.value.path).toBe('/403')
})

it('starts a role whose rights open no page as a visitor', async () => {
  const { router } = await openClient('/start', asGuide('device:cmd'))
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/ec/h5/home'))
})

it('leads a role that may not read the shop’s board to another page of that console', async () => {
  const { user, router } = await openClient(
    '/admin/device',
    asGuide('menu:device', 'ec:menu', 'ec:order:verify'),
  )
  await user.click(await screen.findByRole('link', { name: '电商中心' }))
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/ec/admin/order/list'))
})

it('starts elsewhere once a role has lost the right to its home', async () => {
  const { router } = await openClient('/admin/report', {
    as: 'finance01',
    prepare: ({ service }) => takeRight(service, 'menu:report', 'FINANCE'),
  })
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/admin/dashboard'))
})

it('takes a right away on the screen and in the service', async () => {
  const { service } = await openClient('/admin/ticket/type', asGuide('menu:ticket:type'))
  await screen.findByText('成人票', { selector: 'b' })
  expect(screen.queryByText('新增票型')).toBeNull()
  await callAs('guide01', service)
  await expect(ticketTypeApi.toggleStatus(1, 0)).rejects.toThrow('没有该操作的权限')
})
