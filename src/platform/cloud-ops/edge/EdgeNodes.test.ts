/*
 * Checks that the edge node page tells a failed load from an empty result, and recovers on the
 * next refresh.
 */
import { expect, it } from 'vitest'
import { openClient, screen, waitFor } from '#testing'

it('lists the nodes, and shows an error instead of outdated nodes when loading failed', async () => {
  const { user, network } = await openClient('/cloud/ops?m=edge', { as: 'admin' })
  await screen.findByText('（未关联景区）')
  const refresh = screen.getByRole('button', { name: '刷新' })

  const restore = network.disconnect('/api/v1/cloud/edge/nodes')
  await user.click(refresh)
  await screen.findByRole('button', { name: '重新加载' })
  expect(screen.queryByText('（未关联景区）')).toBeNull()
  // A failure must not look like a platform without nodes.
  expect(screen.queryByText('还没有节点上报')).toBeNull()

  restore()
  // A successful reply without a list of nodes counts as empty, not as an error.
  network.intercept('/api/v1/cloud/edge/nodes', async () => Response.json({ code: 0, data: { none: 1 } }))
  await user.click(refresh)
  await waitFor(() => screen.getByText('还没有节点上报'))
})
