import { expect, it } from 'vitest'
import { openClient } from '#testing'
import { useShiftStore } from './shift'

const CURRENT = '/api/v1/shift/current'

async function answeredWith(data: unknown) {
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
])('reads %j as %s', async (reply, text) => {
  const { shift } = await answeredWith(reply)
  expect(shift.onDutyText).toBe(text)
  expect(shift.loaded).toBe(true)
})

it('counts as closed while the service is away, and forgets everything for the next seller', async () => {
  const { network, shift } = await answeredWith({ onDuty: true, shiftNo: 'B1', saleQty: 7 })
  network.disconnect(CURRENT)
  expect(await shift.refresh()).toBe(false)
  expect(shift).toMatchObject({ shiftNo: 'B1', saleQty: 7, error: '无法连接到服务，请确认后端已启动' })
  expect(shift.onDutyText).toBe('班次没有查到')
  shift.reset()
  expect(shift).toMatchObject({ shiftNo: '', saleQty: 0, error: '', loaded: false })
})

it('lets no late answer cover a newer one, nor reach the next seller', async () => {
  const { network, shift } = await answeredWith(null)
  const answers: Array<(reply: Response) => void> = []
  network.intercept(CURRENT, () => new Promise((answer) => answers.push(answer)))
  const waiting = [shift.refresh(), shift.refresh()]
  await expect.poll(() => answers.length).toBe(2)
  answers[1]!(Response.json({ code: 0, data: { onDuty: true } }))
  await waiting[1]
  answers[0]!(Response.json({ code: 0, data: { onDuty: false } }))
  await waiting[0]
  expect(shift.onDuty).toBe(true)
  expect(shift.loading).toBe(false)

  const late = shift.refresh()
  await expect.poll(() => answers.length).toBe(3)
  shift.reset()
  answers[2]!(Response.json({ code: 0, data: { onDuty: true } }))
  await late
  expect(shift).toMatchObject({ onDuty: false, loaded: false })
})
