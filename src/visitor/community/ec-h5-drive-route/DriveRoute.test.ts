/*
 * Opens a drive route while the request for its activities fails, and checks that the route itself
 * stays on the page.
 */
import { expect, it } from 'vitest'
import { openClient, screen } from '#testing'

it('the drive route page keeps the route when only its activities fail to load', async () => {
  let connect = () => {}
  const { user } = await openClient('/ec/h5/drive/route/1', {
    prepare: ({ network }) => {
      connect = network.disconnect('/api/v1/ec/drive/activity/list')
    },
  })
  await screen.findByRole('heading', { name: '环岛东线 · 追日出' })
  const reloadButton = await screen.findByRole('button', { name: '重新加载' })
  // A failed request must not look like an empty schedule. After reconnecting, the reload button
  // brings the activities.
  expect(screen.queryByText(/近期暂无排期/)).toBeNull()
  connect()
  await user.click(reloadButton)
  await screen.findByRole('link', { name: /^环岛东线追日出/ })
  screen.getByText('这条线路的活动（2）')
})
