import { expect, it } from 'vitest'
import { callAs } from '#testing'
import { userManageApi } from '@/core/api/accounts'
import { rolesOf } from './roles'
import { pointsFor } from './permissions'
import { users } from './users'

/** A clerk of the park who looks after accounts, and whose role the manager may give. */
async function callAsClerk() {
  const service = await callAs('manager')
  const { platform } = service.world
  const clerks = rolesOf(platform, 1).find(({ code }) => code === 'FINANCE')!
  clerks.points = pointsFor(['menu:system:user'])
  return callAs('finance01', service)
}

const account = { username: 'new01', password: 'Welle60718', phone: '13712340001', status: 1 }
const idOf = async (username: string) =>
  (await userManageApi.list({ pageNo: 1, pageSize: 50 })).rows.find((row) => row.username === username)!
    .userId

it.each(['SCENIC_ADMIN', 'PLATFORM_ADMIN', 'FINANCE', 'VISITOR', 'NOBODY'])(
  'lets a clerk make nobody his equal, or more: %s',
  async (roleCode) => {
    await callAsClerk()
    await expect(userManageApi.create({ ...account, roleCode })).rejects.toThrow('不能分配该角色')
    await userManageApi.create({ ...account, roleCode: 'SELLER' })
    const userId = await idOf('new01')
    await expect(userManageApi.update({ userId, status: 1, roleCode })).rejects.toThrow('不能分配该角色')
  },
)

it('keeps whoever stands above, and other parks, out of reach', async () => {
  const { world } = await callAsClerk()
  const manager = await idOf('manager')
  for (const call of [
    () => userManageApi.setStatus(manager, 0),
    () => userManageApi.resetPwd(manager, account.password),
    () => userManageApi.update({ userId: manager, status: 1, roleCode: 'SELLER' }),
  ]) {
    await expect(call()).rejects.toThrow('该账号由上一级管理，不能修改')
  }
  const { userId } = users(world.platform).add({ ...account, tenantId: 1003, roleCode: 'SELLER' })
  await expect(userManageApi.resetPwd(userId, account.password)).rejects.toThrow('账号不存在')
  await expect(userManageApi.resetPwd(1, account.password)).rejects.toThrow('账号不存在')
})
