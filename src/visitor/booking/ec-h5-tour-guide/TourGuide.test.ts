/*
 * Books a tour guide through the page as a signed-in tourist, with the clock set by each test, and
 * checks page texts, sent requests and stored orders. The long test is one story whose steps build
 * on each other: its first order takes the morning, which decides what the second visit can still
 * book. The tables below it check the slot the form starts with and how languages are read.
 */
import { expect, test } from 'vitest'
import { loseReply, openClient, screen, waitFor } from '#testing'
import { guideOrders, guides } from '#demo/ec/tourGuides/guideBook'
import { languagesOf } from './guides'

const PATH = '/ec/h5/tour-guide'
/**
 * An hour before the first slot begins, so the form still starts with this morning.
 */
const NOW = '2027-03-09 07:00'
const ORDER = '/api/v1/ec/guide/order/create'

test('the tour guide page books a guide only once when the reply is lost, and refuses overlapping hours', async () => {
  const { user, network, service } = await openClient(PATH, { as: 'tourist01', now: NOW })
  const open = async (name: string) => {
    await user.click(await screen.findByText(name))
    await user.click(await screen.findByText('预约下单'))
    await screen.findByText('预约导游')
  }
  await open('苏晚晴')
  await user.click(screen.getByLabelText('增加'))
  screen.getByText('¥520.00')
  const phone = screen.getByLabelText<HTMLInputElement>(/手机号/)
  await user.clear(phone)
  await user.type(phone, '12345')
  await user.click(screen.getByText('确认预约'))
  await screen.findByText('请输入正确的手机号')
  await user.clear(phone)
  await user.type(phone, '13800001111')
  // The order is stored but its answer never arrives, so the page has to find out by itself that
  // the booking succeeded. `undo` restores normal replies for the second booking.
  const undo = network.intercept(ORDER, loseReply)
  await user.click(screen.getByText('确认预约'))
  await screen.findByText('预约提交成功')
  await user.click(screen.getByText('知道了'))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  undo()
  // A second request here would mean that the page sent the order again instead of looking for it.
  expect(network.calls.filter((call) => call.includes(ORDER))).toHaveLength(1)

  await open('苏晚晴')
  expect(screen.getByLabelText<HTMLInputElement>(/手机号/).value).toBe('13800001111')
  // The full day overlaps the morning that is already booked. The afternoon starts at 13:00 and
  // doesn't.
  await user.selectOptions(screen.getByLabelText('服务时段'), '全天 08:00 - 17:00')
  await user.click(screen.getByText('确认预约'))
  await screen.findByText(/该时段已被预约/)
  await user.selectOptions(screen.getByLabelText('服务时段'), '下午 13:00 - 17:00')
  await user.click(screen.getByText('确认预约'))
  await screen.findByText(/^预约成功，苏晚晴/)
  const scope = service.world.tenant(1)
  const [guide] = guides(scope).where(({ name }) => name === '苏晚晴')
  // The morning order with the lost reply and the afternoon order. The refused full-day attempt
  // leaves no record.
  expect(guideOrders(scope).where(({ guideId }) => guideId === guide!.guideId)).toHaveLength(2)
})

// A slot that begins at this very minute no longer counts: at 08:00 the morning is over for
// booking, and at 13:00 nothing is left today, so the form moves to tomorrow.
test.each([
  ['07:59', '2027-03-09 上午'],
  ['08:00', '2027-03-09 下午'],
  ['13:00', '2027-03-10 上午'],
])('at %s, the tour guide form starts with %s', async (time, part) => {
  const { user } = await openClient(PATH, { as: 'tourist01', now: `2027-03-09 ${time}` })
  await user.click(await screen.findByText('苏晚晴'))
  await user.click(await screen.findByText('预约下单'))
  await user.click(await screen.findByText('确认预约'))
  await screen.findByText(new RegExp(`^预约成功，苏晚晴 将于 ${part}`))
})

// An empty list falls back to the text, whose trailing comma must not yield an empty language. A
// filled list wins over the text, and its blank entries are dropped.
test.each([
  [{ languageList: [], languages: '普通话,英语,' }, ['普通话', '英语']],
  [{ languageList: ['日语', ''], languages: '普通话' }, ['日语']],
  [{}, []],
])('languagesOf reads %o', (fields, languages) => {
  expect(languagesOf({ guideId: 1, ...fields })).toEqual(languages)
})
