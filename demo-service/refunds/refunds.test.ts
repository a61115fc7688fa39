import { expect, it } from 'vitest'
import { callAs, takeRight } from '#testing'
import { refundApi } from '@/core/api/refunds'

it('shows the refunds of the whole park only to who has their page', async () => {
  const service = await callAs('manager')
  const list = () => refundApi.list({ pageNo: 1, pageSize: 10 })
  expect((await list()).rows.length).toBeGreaterThan(0)
  takeRight(service, 'menu:order:refund')
  await expect(list()).rejects.toThrow('当前账号没有该操作的权限')
  // He authorises refunds, and reads none of them.
  await callAs('leader01', service)
  await expect(list()).rejects.toThrow('当前账号没有该操作的权限')
})
