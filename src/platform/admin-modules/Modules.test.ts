/*
 * Checks that the module page combines two sources: the tenant's subscriptions from the catalogue
 * request and the platform's own development status. The second must stay visible when the first
 * fails.
 */
import { expect, it } from 'vitest'
import { openClient, screen, within } from '#testing'

const tile = async (name: string) => within((await screen.findByText(name)).closest<HTMLElement>('.tile')!)

it('shows which modules the park has, and which ones the platform supports', async () => {
  const { network } = await openClient('/admin/modules', { as: 'manager' })
  const cinema = await tile('影剧院')
  cinema.getByText('已开通')
  // A module can be subscribed although its interface is still planned, so the tile shows both
  // states independently.
  cinema.getByText('接口规划中')
  ;(await tile('酒店民宿')).getByText('未开通')
  ;(await tile('智慧票务')).getByText('接口已实现')
  expect(network.calls).toContain('GET /api/v1/module/catalog?tenantId=1')
})

it('shows the development progress when the module catalogue fails', async () => {
  await openClient('/admin/modules', {
    as: 'admin',
    prepare: ({ network }) => {
      network.disconnect('/api/v1/module/catalog')
    },
  })
  await screen.findByText('重新加载')
  // This entry comes from the constant buildProgress list, which needs no request.
  screen.getByText('断网队列重放 / 差异对账')
})
