/*
 * Opens merchant pages with the back office closed, and checks that they explain how to get access
 * instead of offering actions.
 */
import { expect, it } from 'vitest'
import { merchants } from '#demo/ec/merchants/merchantBook'
import { openClient, screen } from '#testing'

it.each([
  ['订单管理', '/ec/merchant/order', '发货'],
  ['结算提现', '/ec/merchant/settlement', '发起提现'],
])(
  'shows merchants without access to %s how to get it, and no buttons that would fail',
  async (panel, path, action) => {
    await openClient(path, {
      as: 'merchant01',
      prepare: ({ service }) => {
        merchants(service.world.tenant(1)).get(1).grant.opsEnabled = 0
      },
    })
    await screen.findByText('商家运营管理后台尚未开通', { selector: 'h2' })
    screen.getByText(new RegExp(`商家运营授权.*「${panel}」`))
    for (const gone of [action, '重新加载']) expect(screen.queryByText(gone)).toBeNull()
    // The lock is explained on the page itself, so no error message may pop up as well.
    expect(document.querySelector('.el-message')).toBeNull()
  },
)
