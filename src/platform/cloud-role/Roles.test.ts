/*
 * Drives the role page of a tenant and compares it with the roles stored in the demo service. The
 * first group opens the permission dialog with `openPermissions`, the second submits the form for
 * a new role with `fill`. Tests play a colleague by changing the stored role directly while the
 * page is open, and simulate a bad connection by intercepting requests.
 */
import { describe, expect, it } from 'vitest'
import { loseReply, openClient, screen, signInTo, waitFor, within } from '#testing'
import { permissionPoints } from '#demo/accounts/permissions'
import { roleOf, rolesOf } from '#demo/accounts/roles'
import type { DemoService } from '#demo/index'

const PATH = '/cloud/role?tenantId=1'

const rowOf = async (code: string) => within((await screen.findByText(code)).closest('tr')!)
/**
 * Returns the stored role itself, not a copy. Assigning to its `points` changes what the service
 * sends next, and later saves are visible in the same object.
 */
const roleIn = ({ world }: DemoService, roleCode: string) =>
  roleOf(world.platform, { tenantId: 1, roleCode })!
/**
 * `getByRole` throws if it finds several checkboxes, and a branch contains those of its children.
 * So this suits points without children.
 */
const boxOf = async (name: string) =>
  within((await screen.findByText(name)).closest<HTMLElement>('[role="treeitem"]')!).getByRole('checkbox')
/**
 * The codes come in the order of the catalogue, whatever the order of `ids`, so the tests can
 * compare them with a fixed list.
 */
const codesOf = (ids: number[]) =>
  permissionPoints.filter(({ id }) => ids.includes(id)).map(({ code }) => code)

/**
 * `options` comes last and can therefore replace the admin account as well as add a `prepare`.
 */
async function openPermissions(code = 'LEADER', options: Parameters<typeof openClient>[1] = {}) {
  const client = await openClient(PATH, { as: 'admin', ...options })
  await client.user.click((await rowOf(code)).getByText('分配权限'))
  return client
}

describe('the permissions of a role', () => {
  it('are the selected ones, and apply from the next sign-in', async () => {
    const { user, service } = await openPermissions()
    await screen.findByText('已选 3 项')
    // Copied before sorting, because `sort` would reorder the stored array. Saving an untouched
    // selection must neither add nor drop a point.
    const before = [...roleIn(service, 'LEADER').points].sort()
    await user.click(screen.getByText('保存分配'))
    await screen.findByText('权限分配成功')
    expect([...roleIn(service, 'LEADER').points].sort()).toEqual(before)

    await user.click((await rowOf('LEADER')).getByText('分配权限'))
    await screen.findByText('已选 3 项')
    await user.click(screen.getByText('清空'))
    await user.type(screen.getByPlaceholderText('筛选权限点'), 'TICKET:TYPE:EDIT')
    await user.click(await boxOf('编辑票型'))
    // The dialog counts only points without children. One is selected here, but three codes are
    // saved below, because its two parent branches are saved with it.
    await screen.findByText('已选 1 项')
    await user.click(screen.getByText('保存分配'))
    await waitFor(() =>
      expect(codesOf(roleIn(service, 'LEADER').points)).toEqual([
        'menu:ticket',
        'menu:ticket:type',
        'ticket:type:edit',
      ]),
    )
    // Only a part of the section is selected, so its own code, which opens all of its pages, is not granted.
    expect((await signInTo(service, 'leader01')).user.permissions).toEqual([
      'menu:ticket:type',
      'ticket:type:edit',
    ])
  })

  it('are filtered by a text that was typed before they were loaded', async () => {
    // Replaced at once by the `resolve` of the promise below. Until it is called, the requests for
    // permissions wait, so the text is typed before there is a tree to filter.
    let release = () => {}
    const released = new Promise<void>((resolve) => (release = resolve))
    const { user } = await openPermissions('LEADER', {
      prepare({ network }) {
        network.intercept('/api/v1/permission', (pass) => released.then(pass))
      },
    })
    await user.type(await screen.findByPlaceholderText('筛选权限点'), '编辑票型')
    release()
    await boxOf('编辑票型')
    expect(screen.queryByText('订单查询')).toBeNull()
  })

  it('are not restored when a colleague has removed them', async () => {
    const { user, service } = await openPermissions()
    await screen.findByText('已选 3 项')
    const role = roleIn(service, 'LEADER')
    // Taken from the role's own points, so that the removal really changes what the open dialog
    // has loaded.
    const removed = permissionPoints.filter(({ id }) => role.points.includes(id)).at(-1)!
    role.points = role.points.filter((id) => id !== removed.id)

    await user.type(screen.getByPlaceholderText('筛选权限点'), 'TICKET:TYPE:EDIT')
    await user.click(await boxOf('编辑票型'))
    // Three loaded points and the new one. The dialog doesn't know yet that one of the three was
    // removed.
    await screen.findByText('已选 4 项')
    await user.click(screen.getByText('保存分配'))
    await user.click(await screen.findByText('知道了'))
    // After the refused save, the dialog combines both changes: 3 loaded, minus 1 removed by the
    // colleague, plus 1 added by the user.
    await screen.findByText('已选 3 项')
    // The first attempt must not have written anything. Only the second one, made with the
    // combined selection in view, is stored.
    expect(codesOf(role.points)).not.toContain('ticket:type:edit')

    await user.click(screen.getByText('保存分配'))
    await screen.findByText('权限分配成功')
    expect(codesOf(role.points)).toContain('ticket:type:edit')
    expect(codesOf(role.points)).not.toContain(removed.code)
  })

  it('are shown in the list when the response to saving is lost', async () => {
    const { user, network } = await openClient(PATH, { as: 'admin' })
    const row = await rowOf('LEADER')
    // Also an assertion, as `getByText` throws when the number is missing. The 6 includes parent
    // branches, while the dialog counts 3.
    row.getByText('6')
    await user.click(row.getByText('分配权限'))
    await screen.findByText('已选 3 项')
    // The path also covers reading roles, so only the PUT loses its reply. The current request is
    // already the last entry of `network.calls` when the handler runs.
    network.intercept('/api/v1/role/', (pass) =>
      network.calls.at(-1)!.startsWith('PUT') ? loseReply(pass) : pass(),
    )
    await user.click(screen.getByText('清空'))
    await user.click(screen.getByText('保存分配'))
    await screen.findByText('权限分配成功')
    // The number in the row must change although the reply to the save never came.
    await waitFor(() => expect(row.queryByText('6')).toBeNull())
  })

  it.each(['/api/v1/permission/catalog', '/api/v1/role/'])(
    'cannot be saved before everything is loaded: %s',
    async (path) => {
      let restore = () => {}
      const { user, service } = await openPermissions('LEADER', {
        prepare: ({ network }) => {
          restore = network.intercept(path, (pass) => {
            // The list of roles has to pass, because the dialog is opened from one of its rows.
            // Only the other requests under this path fail.
            const isRoleList = path.endsWith('/') && network.calls.at(-1)!.includes('/role/list')
            return isRoleList ? pass() : Promise.reject(new TypeError('lost'))
          })
        },
      })
      const save = (await screen.findByText('保存分配')).closest('button')!
      // The connection is still broken, so this retry fails too, and saving must stay disabled.
      await user.click(await screen.findByText('重新加载'))
      expect(save.disabled).toBe(true)
      restore()
      await user.click(await screen.findByText('重新加载'))
      await screen.findByText('已选 3 项')
      expect(save.disabled).toBe(false)
      // Still the original 6 points, so the incomplete dialog has not overwritten the role.
      expect(roleIn(service, 'LEADER').points.length).toBe(6)
    },
  )

  it.each([
    ['SCENIC_ADMIN', 1, '景区管理员须保留「用户管理」，否则景区内无人能分配账号'],
    ['PLATFORM_ADMIN', 0, '平台运营始终拥有全部权限，不能减少'],
  ])('cannot be removed from the roles that manage accounts: %s', async (code, tenantId, sentence) => {
    // Tenant 0 is the platform itself, the owner of `PLATFORM_ADMIN`.
    const { user, service } = await openClient(`/cloud/role?tenantId=${tenantId}`, { as: 'admin' })
    await user.click((await rowOf(code)).getByText('分配权限'))
    await screen.findByRole('tree')
    await user.click(screen.getByText('清空'))
    await user.click(screen.getByText('保存分配'))
    await screen.findByText(sentence)
    // Everything was cleared in the dialog, so a save that got through would have left far fewer
    // points.
    expect(
      rolesOf(service.world.platform, tenantId).find((role) => role.code === code)!.points.length,
    ).toBeGreaterThan(80)
  })
})

describe('a new role', () => {
  // Fills in and submits the form, but leaves the result to the caller, because some of the
  // submissions are meant to be refused.
  async function fill(code: string, name: string, options: Parameters<typeof openClient>[1] = {}) {
    const client = await openClient(PATH, { as: 'admin', ...options })
    await rowOf('LEADER')
    await client.user.click(screen.getByText('新增角色'))
    const codeField = await screen.findByPlaceholderText(/^大写下划线/)
    // Typing starts only once the form has put the focus into the code field. A later change of
    // focus could send keystrokes to the wrong field.
    await waitFor(() => expect(document.activeElement).toBe(codeField))
    await client.user.type(codeField, code)
    await client.user.type(screen.getByPlaceholderText('如：讲解员'), name)
    await client.user.click(screen.getByText('确认新增'))
    return client
  }

  it('is created only once when the response is lost, and can get permissions', async () => {
    const { user, service } = await fill(' guide ', '讲解员', {
      prepare: ({ network }) => {
        network.intercept('/api/v1/role/create', loseReply)
      },
    })
    // The message has no number of permissions, because the response was lost.
    await screen.findByText('角色创建成功')
    // The code was typed as " guide ", so it was trimmed and put in capitals before it was stored.
    // One match shows that the lost reply caused no second role.
    expect(rolesOf(service.world.platform, 1).filter(({ code }) => code === 'GUIDE')).toHaveLength(1)
    await user.click((await rowOf('GUIDE')).getByText('分配权限'))
    await screen.findByText('已选 0 项')
  })

  it('belongs to the tenant selected for it, and is shown there', async () => {
    const { user, service } = await openClient(PATH, { as: 'admin' })
    await rowOf('LEADER')
    await user.click(screen.getByText('新增角色'))
    const form = within(await screen.findByRole('dialog', { name: '新增角色' }))
    await user.click(form.getByLabelText('所属租户'))
    await user.click(await screen.findByRole('option', { name: '临澜古城' }))
    await user.type(form.getByPlaceholderText(/^大写下划线/), 'GUIDE')
    await user.type(form.getByPlaceholderText('如：讲解员'), '讲解员')
    await user.click(form.getByText('确认新增'))
    // The page was opened for tenant 1. Finding the row shows that it has switched to the tenant
    // chosen in the form.
    await rowOf('GUIDE')
    // Looks at both tenants, so a role created for the wrong one, or for both, would be noticed.
    const owners = [1, 3].filter((id) =>
      rolesOf(service.world.platform, id).some(({ code }) => code === 'GUIDE'),
    )
    expect(owners).toEqual([3])
  })

  // In order: a code already in use, a name already in use, a code reserved for the platform, and
  // a code with characters that are not allowed.
  it.each([
    ['LEADER', '班组长', '该租户已有编码为 LEADER 的角色'],
    ['HEAD', '班长', '该租户已有名为「班长」的角色'],
    ['PLATFORM_ADMIN', '总管', '角色编码 PLATFORM_ADMIN 由平台保留，请换一个'],
    ['讲解', '讲解员', '角色编码须以大写字母开头，只含大写字母、数字和下划线'],
  ])('keeps its form when the service refuses it: %s %s', async (code, name, sentence) => {
    await fill(code, name)
    await screen.findByText(sentence)
    // The typed name is still in its field, so the user can correct the entry instead of starting
    // again.
    expect(screen.getByDisplayValue(name)).toBeTruthy()
  })

  it("gets the permissions of the platform's role with the same code", async () => {
    await fill('cashier', '收银员', {
      prepare({ service: { world } }) {
        rolesOf(world.platform, 1)
        // Turns a platform role into one with the code CASHIER. The typed "cashier" matches it
        // once it is in capitals, and the new role receives its 13 permissions.
        const finance = rolesOf(world.platform, 0).find(({ code }) => code === 'FINANCE')!
        Object.assign(finance, { code: 'CASHIER', name: '收银员' })
      },
    })
    await screen.findByText('角色创建成功（已按平台规则套用权限 13 项）')
  })
})
