/*
 * These tests drive the shift store through a client opened as a seller, with the response for the
 * current shift replaced. They check the text shown for complete, partial and malformed replies,
 * what remains after a failed refresh, and which of several overlapping responses counts.
 */
import { expect, it } from 'vitest'
import { openClient } from '#testing'
import { useShiftStore } from './shift'

const CURRENT = '/api/v1/shift/current'

async function openWithShift(data: unknown) {
  const { network } = await openClient('/403', { as: 'seller01' })
  network.intercept(CURRENT, async () => Response.json({ code: 0, data }))
  const shift = useShiftStore()
  await shift.refresh()
  return { network, shift }
}

it.each([
  [{ onDuty: true }, '当班中 · 售票 0 张 / ¥0.00'],
  [{ onDuty: true, saleQty: 7, saleAmountYuan: '420.00' }, '当班中 · 售票 7 张 / ¥420.00'],
  [{ onDuty: 'true' }, '未开班'],
  [{ saleQty: 7 }, '未开班'],
  [null, '未开班'],
])('the shift store shows the response %j as %s', async (reply, text) => {
  const { shift } = await openWithShift(reply)
  expect(shift.onDutyText).toBe(text)
  expect(shift.loaded).toBe(true)
})

it('the shift store shows no open shift while the service is unreachable, and is cleared for the next seller', async () => {
  const { network, shift } = await openWithShift({ onDuty: true, shiftNo: 'B1', saleQty: 7 })
  network.disconnect(CURRENT)
  expect(await shift.refresh()).toBe(false)
  // The last known figures survive the failure, but the text no longer claims that a shift is
  // open.
  expect(shift).toMatchObject({ shiftNo: 'B1', saleQty: 7, error: '无法连接到服务，请确认后端已启动' })
  expect(shift.onDutyText).toBe('班次没有查到')
  shift.reset()
  expect(shift).toMatchObject({ shiftNo: '', saleQty: 0, error: '', loaded: false })
})

it('the shift store ignores a response that arrives after a newer one, or after the seller has changed', async () => {
  const { network, shift } = await openWithShift(null)
  const responses: Array<(reply: Response) => void> = []
  network.intercept(CURRENT, () => new Promise((respond) => responses.push(respond)))
  const waiting = [shift.refresh(), shift.refresh()]
  // Both requests must be pending before the second is answered first; otherwise the order of the
  // responses wouldn't be tested.
  await expect.poll(() => responses.length).toBe(2)
  responses[1]!(Response.json({ code: 0, data: { onDuty: true } }))
  await waiting[1]
  responses[0]!(Response.json({ code: 0, data: { onDuty: false } }))
  await waiting[0]
  expect(shift.onDuty).toBe(true)
  expect(shift.loading).toBe(false)

  const late = shift.refresh()
  await expect.poll(() => responses.length).toBe(3)
  // The reset comes while the request is under way, so its answer must not put the previous
  // seller's shift back.
  shift.reset()
  responses[2]!(Response.json({ code: 0, data: { onDuty: true } }))
  await late
  expect(shift).toMatchObject({ onDuty: false, loaded: false })
})
