/*
 * Checks through the client's API that listing refunds depends on the permission for the page: a
 * manager gets rows until it is removed, and the right to authorise refunds doesn't replace it.
 */
import { expect, it } from 'vitest'
import { callAs, removePermission } from '#testing'
import { refundApi } from '@/core/api/refunds'

it('lists refunds only for users with the permission for the refund page', async () => {
  const service = await callAs('manager')
  const list = () => refundApi.list({ pageNo: 1, pageSize: 10 })
  expect((await list()).rows.length).toBeGreaterThan(0)
  removePermission(service, 'menu:order:refund')
  await expect(list()).rejects.toThrow('当前账号没有该操作的权限')
  // leader01 may authorise refunds, but not list them.
  await callAs('leader01', service)
  await expect(list()).rejects.toThrow('当前账号没有该操作的权限')
})
