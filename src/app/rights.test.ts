/*
 * Checks what a role may see and do, from the permission codes in the sources to the pages, menus,
 * buttons and service calls. Most tests add the account `guide01` to the demo service before the
 * client opens, with just the permissions under test. Others take a permission away from an
 * existing role, and expect the client to follow the service.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { describe, expect, it } from 'vitest'
import { callAs, openClient, passwordOf, screen, signInTo, removePermission, waitFor, within } from '#testing'
import { permissionPoints, pointsFor, type Permission } from '#demo/accounts/permissions'
import { roles } from '#demo/accounts/roles'
import { passwordFieldsOf, users } from '#demo/accounts/users'
import type { DemoService } from '#demo/index'
import { DEMO_TENANT_ID } from '#demo/core/world'
import { ADMIN_MENU } from '@/consoles/admin/menus'
import { EC_ADMIN_MENU } from '@/consoles/ec-admin/menu'
import { ticketTypeApi } from '@/core/api/tickets'
import { storageKeys, storageSet, storageSetJson } from '@/core/lib/storage'

const FORBIDDEN = 4030

/** Adds an account whose role is unknown to the client, and has only these permissions. */
function addGuide({ world: { platform } }: DemoService, ...permissions: Permission[]): void {
  const role = { tenantId: DEMO_TENANT_ID, code: 'GUIDE', name: '讲解员', dataScope: 4 as const }
  roles(platform).add({ ...role, points: pointsFor(permissions) })
  const account = { username: 'guide01', realName: '游一笑', phone: '13900010099', status: 1 }
  const secret = passwordFieldsOf(platform, passwordOf('guide01'))
  users(platform).add({ ...account, ...secret, tenantId: DEMO_TENANT_ID, roleCode: 'GUIDE' })
}

/**
 * The options for `openClient`: the account is added in `prepare`, as it must exist before
 * `guide01` can sign in.
 */
const asGuide = (...permissions: Permission[]) => ({
  as: 'guide01',
  prepare: ({ service }: { service: DemoService }) => addGuide(service, ...permissions),
})

it('every permission code in the client exists in the service', () => {
  // Not by `import.meta.glob`: the test runner caches its matches, even if files were moved since.
  const sources = readdirSync('src', { recursive: true, encoding: 'utf8' })
    .filter((file) => /\.(ts|vue)$/.test(file) && !/\.test\.ts$|permissions\.ts$/.test(file))
    .map((file) => readFileSync(`src/${file}`, 'utf8'))
  // Without "app:…", which are messages to the native app.
  const code = /'(?!app:)[a-z]+(:[a-z]+)+'/g
  // The matches include their quotes, so the existing codes are put in quotes as well.
  const usedCodes = sources.flatMap((source) => source.match(code) ?? [])
  const existingCodes = new Set<string>(permissionPoints.map(({ code }) => `'${code}'`))
  expect([...new Set(usedCodes)].filter((code) => !existingCodes.has(code))).toEqual([])
  // If the pattern or the folder no longer matched anything, the list of unknown codes would be
  // empty too, and the check above would prove nothing.
  expect(usedCodes.length).toBeGreaterThan(80)
})

describe('a page', () => {
  /** Requested by the frame, not by the page. */
  const FRAME_REQUEST = '/api/v1/tenant/notice/pending'

  // An entry of a menu is either a page with a path or a group, which is replaced by its children.
  const pages = [...ADMIN_MENU, ...EC_ADMIN_MENU].flatMap((entry) =>
    'path' in entry ? entry : entry.children,
  )

  // Left out are pages without a permission, and those that need only the general `ec:menu`.
  it.each(pages.filter(({ perm, path }) => perm && perm !== 'ec:menu' && path))(
    'needs only its own permission, also for its main buttons: $path',
    async ({ path, perm }) => {
      const refused: string[] = []
      let openRequests = 0
      const { router } = await openClient(path, {
        as: 'guide01',
        prepare({ service }) {
          addGuide(service, perm as Permission)
          // The service is wrapped before the client sends its first request, so the refusals
          // during loading are recorded as well.
          const answer = service.fetch
          service.fetch = async (request) => {
            openRequests++
            const reply = await answer(request)
            const { pathname } = new URL(request.url)
            const isJson = reply.headers.get('content-type')?.includes('json')
            // A body can be read only once, so a copy is parsed and the client gets the unread
            // reply. A reply that isn't JSON, such as a file, has no code.
            const { code } = isJson ? await reply.clone().json() : {}
            if (code === FORBIDDEN && pathname !== FRAME_REQUEST) refused.push(pathname)
            openRequests--
            return reply
          }
        },
      })
      await waitFor(() => expect(document.querySelector('h1')).toBeTruthy())
      /** Waits until there was no open request at three checks in a row. */
      const settled = async () => {
        // A reply can lead to the next request, so one idle moment proves little. With checks at
        // 20 ms (idle), 40 ms (open) and 60 ms (idle), the count goes 1, 0, 1, and two more idle
        // checks are needed.
        let idleChecks = 0
        while (idleChecks < 3) {
          await new Promise((resolve) => setTimeout(resolve, 20))
          idleChecks = openRequests ? 0 : idleChecks + 1
        }
      }
      await settled()
      // The list of buttons is fixed before the first click, so those of a dialog that opens
      // meanwhile are not clicked.
      for (const button of document.querySelectorAll<HTMLElement>('main .el-button--primary:not(.is-link)')) {
        button.click()
        await settled()
      }
      expect(refused).toEqual([])
      expect(router.currentRoute.value.path).not.toBe('/403')
    },
  )
})

it('a role that is unknown to the client starts at its first permitted page, and sees its own name', async () => {
  const { router } = await openClient(
    '/start',
    asGuide('menu:team:review', 'menu:ticket:type', 'ec:theme:manage'),
  )
  // The order in which the permissions are given doesn’t decide: `menu:team:review` comes first
  // here, but the page for ticket types opens.
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/admin/ticket/type'))
  await screen.findByText('讲解员')
  await router.push('/admin/ticket/stock')
  expect(router.currentRoute.value.path).toBe('/403')
})

it('a role that may open no page of the consoles starts in the visitor app', async () => {
  const { router } = await openClient('/start', asGuide('device:cmd'))
  // `firstPage` finds nothing for this role, so the start route falls back to the visitor home
  // page.
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/ec/h5/home'))
})

it('the link to the commerce console opens another page for a role without its dashboard', async () => {
  const { user, router } = await openClient(
    '/admin/device',
    asGuide('menu:device', 'ec:menu', 'ec:order:verify'),
  )
  await user.click(await screen.findByRole('link', { name: '电商中心' }))
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/ec/admin/order/list'))
})

it('a role that has lost the permission for its home page starts at another page', async () => {
  const { router } = await openClient('/admin/report', {
    as: 'finance01',
    prepare: ({ service }) => removePermission(service, 'menu:report', 'FINANCE'),
  })
  // The guard would answer a missing permission with `/403`, but for the home page it leads to the
  // start route, which looks for a permitted page.
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/admin/dashboard'))
})

it('after a reload, the menu shows the role’s current permissions, not the stored ones', async () => {
  await openClient('/admin/order/list', {
    async prepare({ service }) {
      // The order matters: the user is stored while the role still has the permission, which is
      // removed only afterwards. The stored copy is therefore out of date when the client opens.
      const { token, user } = await signInTo(service, 'finance01')
      storageSet(storageKeys.access, token)
      storageSetJson(storageKeys.user, user)
      removePermission(service, 'menu:order:refund', 'FINANCE')
    },
  })
  const menu = within(await screen.findByRole('navigation', { name: '主菜单' }))
  await waitFor(() => expect(menu.queryByText('退票管理')).toBeNull())
  // The other entry must still be there, as an empty menu would pass the check above as well.
  menu.getByText('订单查询')
})

it('a button is missing without its permission, and the service refuses the call', async () => {
  const { service } = await openClient('/admin/ticket/type', asGuide('menu:ticket:type'))
  await screen.findByText('成人票', { selector: 'b' })
  expect(screen.queryByText('新增票型')).toBeNull()
  // From here the API is called directly as the same user, so the refusal comes from the service
  // and not from the hidden button.
  await callAs('guide01', service)
  await expect(ticketTypeApi.toggleStatus(1, 0)).rejects.toThrow('没有该操作的权限')
})
