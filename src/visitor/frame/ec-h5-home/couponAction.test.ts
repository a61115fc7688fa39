/*
 * Checks each text that couponAction can return. A coupon without stock, whether 0 or missing,
 * counts as gone before the visitor's own coupons matter.
 */
import { expect, it } from 'vitest'
import { couponAction } from './couponAction'

it.each([
  [true, 1, 5, '领取'],
  [false, 1, 5, '已领取'],
  [false, 1, 0, '已领完'],
  [false, 0, 5, '已达上限'],
  [undefined, 0, undefined, '已领完'],
])(
  'couponAction with canReceive %s, %s received and %s left is "%s"',
  (canReceive, receivedByMe, remainQty, action) =>
    expect(
      couponAction({ id: 1, templateName: '', couponType: '', canReceive, receivedByMe, remainQty }),
    ).toBe(action),
)
