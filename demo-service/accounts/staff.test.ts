/*
 * Checks which accounts and roles a user with limited rights may manage, working through the
 * client's API. Most tests sign in through `callAsClerk`, which sets up a park with three extra
 * roles and turns a demo user into a clerk. Where the API can't produce a situation, the tests
 * write to the service's tables directly.
 */
import { expect, it } from 'vitest'
import { callAs } from '#testing'
import { userManageApi } from '@/core/api/staff'
import { agencyApi } from '@/core/api/agencies'
import { pointsFor, type Permission } from './permissions'
import { roles, rolesOf } from './roles'
import { users } from './users'

/** Signs in as a clerk who manages accounts and ticket types. One other role has fewer rights, one has more. */
async function callAsClerk() {
  const service = await callAs('manager')
  const { platform } = service.world
  // Gives the park its copies of the built-in roles. This has to happen before the roles below are
  // added, because `rolesOf` copies them only while the tenant has none.
  rolesOf(platform, 1)
  const add = (code: string, ...rights: Permission[]) =>
    roles(platform).add({ tenantId: 1, code, name: code, dataScope: 4, points: pointsFor(rights) })
  add('CLERK', 'menu:system:user', 'menu:ticket:type')
  add('GUIDE', 'menu:ticket:type')
  add('CASHIER', 'menu:ticket:type', 'menu:order:refund')
  // Replaces the role of an existing demo user, whose password `callAs` can already use.
  users(platform).where(({ username }) => username === 'finance01')[0]!.roleCode = 'CLERK'
  return callAs('finance01', service)
}

const account = { username: 'new01', password: 'Welle60718', phone: '13712340001', status: 1 }
const idOf = async (username: string) =>
  (await userManageApi.list({ pageNo: 1, pageSize: 50 })).rows.find((row) => row.username === username)!
    .userId

it('lets a clerk assign only roles without rights that the clerk lacks', async () => {
  await callAsClerk()
  // CASHIER is missing because it may refund orders and the clerk may not. The copied built-in
  // roles are left out whatever their points.
  expect((await userManageApi.roles())!.roles!.map(({ roleCode }) => roleCode)).toEqual(['CLERK', 'GUIDE'])
  await userManageApi.create({ ...account, roleCode: 'GUIDE' })
  const userId = await idOf('new01')
  await userManageApi.resetPwd(userId, account.password)
  // INSPECTOR has few permission points, but the role itself opens the counter's calls.
  for (const roleCode of ['CASHIER', 'INSPECTOR', 'FINANCE', 'SCENIC_ADMIN', 'PLATFORM_ADMIN', 'VISITOR']) {
    // Uses a new name and phone, since `new01` already exists. The role is then the only reason to
    // refuse.
    const other = { ...account, username: 'new02', phone: '13712340002', roleCode }
    await expect(userManageApi.create(other)).rejects.toThrow('不能分配该角色')
    await expect(userManageApi.update({ userId, status: 1, roleCode })).rejects.toThrow('不能分配该角色')
  }
})

it('refuses to change accounts with more rights, accounts of other parks and the user’s own', async () => {
  const { world } = await callAsClerk()
  // The administrator and the leader have permissions that the clerk lacks. `gate01` is an
  // inspector, whose built-in role is out of the clerk's reach as well.
  for (const username of ['manager', 'leader01', 'gate01']) {
    const userId = await idOf(username)
    for (const call of [
      () => userManageApi.setStatus(userId, 0),
      () => userManageApi.resetPwd(userId, account.password),
      () => userManageApi.update({ userId, status: 1, roleCode: 'GUIDE' }),
    ]) {
      await expect(call()).rejects.toThrow('该账号由上一级管理，不能修改')
    }
  }
  // Written straight to the table, because the account must belong to another park. Its role code
  // is one that the clerk could assign at home, so only the tenant differs.
  const { userId } = users(world.platform).add({ ...account, tenantId: 1003, roleCode: 'GUIDE' })
  await expect(userManageApi.resetPwd(userId, account.password)).rejects.toThrow('账号不存在')
  // User 1 is the platform's operator, who gets the same reply as an unknown account.
  await expect(userManageApi.resetPwd(1, account.password)).rejects.toThrow('账号不存在')
  const ownId = await idOf('finance01')
  await expect(userManageApi.resetPwd(ownId, account.password)).rejects.toThrow('自己的账号')
})

it('shows only the names of agencies to a user who manages accounts', async () => {
  await callAsClerk()
  // `toEqual` also fails on additional fields that have a value, so this proves that nothing but
  // id and name is sent.
  expect((await agencyApi.list())[0]).toEqual({ id: expect.any(Number), name: expect.any(String) })
})

it('treats user names that differ only in case as the same', async () => {
  await callAs('manager')
  // The phone is unused, so only the name can clash. The message quotes the stored spelling, not
  // the one that was typed.
  const copy = { ...account, username: 'Seller01', roleCode: 'SELLER' }
  await expect(userManageApi.create(copy)).rejects.toThrow('「seller01」已被使用，请换一个')
})
