/*
 * Checks the real-name page of the back office in two ways: through the screen for searching and
 * the check form, and through `realnameApi` directly for the rules of a booking. All tests start
 * from the same fixed time, on which the default date and the age of the travellers depend.
 */
import { expect, it } from 'vitest'
import { createOrder } from '#demo/orders/ticketSales'
import { openClient, screen, within } from '#testing'
import { realnameApi } from '@/core/api/travellers'

const ADULT = { name: '叶初晴', certNo: '330203199405120025' }
/**
 * Characters 7 to 14 of an ID number are the date of birth, so both children are minors at the
 * fixed time. Only this one has a saved guardian.
 */
const REGISTERED_CHILD = { name: '叶小满', certNo: '330106201706121041' }
const CHILD_ALONE = { name: '童乐乐', certNo: '330106201809032033' }

/**
 * Early in the morning on purpose: at UTC+8 it is still 8 March in UTC, so a date taken from UTC
 * would be a day behind.
 */
const open = () => openClient('/ec/admin/realname', { as: 'manager', now: '2027-03-09 06:30' })

it('finds a traveller by ID number without showing the number', async () => {
  const { user } = await open()
  await user.type(await screen.findByPlaceholderText('姓名 / 证件号'), `${ADULT.certNo}{Enter}`)
  const row = within((await screen.findByText('330203********0025')).closest('tr')!)
  row.getByText('叶**')
  // `textContent` leaves out the values of inputs, so the number typed into the search field
  // doesn't count.
  expect(document.body.textContent).not.toContain(ADULT.certNo)
})

it('checks a booking for the local day, and shows why it fails', async () => {
  const { user, network } = await open()
  await user.click(await screen.findByText('执行校验'))
  expect(await screen.findAllByText('请填写出行人的姓名与证件号')).toHaveLength(2)

  await user.type(screen.getByLabelText('第 1 位姓名'), ADULT.name)
  await user.type(screen.getByLabelText('第 1 位身份证号'), ADULT.certNo)
  await user.click(screen.getByText('执行校验'))
  await screen.findByText('校验通过')
  screen.getByText(/实名人数 1 人/)
  expect(screen.getByLabelText<HTMLInputElement>('预约日期').value).toBe('2027-03-09')

  // A failed request must replace the earlier 校验通过, not leave it standing.
  network.disconnect('/api/v1/realname/verify')
  await user.click(screen.getByText('执行校验'))
  await screen.findByText('校验未通过')
})

it.each([
  ['a wrong number of travellers', 2, [{ name: '', certNo: '' }], '人数须一致'],
  ['an invalid ID number', 2, [CHILD_ALONE, { ...ADULT, certNo: '33020319940512002' }], '身份证号不正确'],
  ['a minor without a guardian', 2, [ADULT, CHILD_ALONE], '须填写监护人'],
  ['none for a minor with a saved guardian', 2, [ADULT, REGISTERED_CHILD], ''],
])('reports the first problem of a booking: %s', async (_, qty, passengers, reason) => {
  await open()
  const reply = await realnameApi.verify({ projectId: null, date: '2027-03-10', qty, passengers })
  // An empty reason stands for a booking that passes, and every message contains the empty text.
  expect(reply).toMatchObject({ pass: !reason, message: expect.stringContaining(reason) })
})

it('counts the tickets of the day against the limit of a project', async () => {
  const { service } = await open()
  const date = '2027-03-10'
  const certs = Array.from({ length: 3 }, () => ({
    name: ADULT.name,
    idNo: ADULT.certNo,
    certType: 'idcard',
  }))
  // Uses up the day with three tickets for the same ID number. One more then fails for project 3,
  // but passes without a project.
  createOrder(
    service.world.tenant(1),
    { ticketTypeId: 1, qty: 3, certs, channel: 'self', bookDate: date },
    null,
  )
  const booking = { date, qty: 1, passengers: [ADULT] }
  expect(await realnameApi.verify({ ...booking, projectId: 3 })).toMatchObject({ pass: false })
  expect(await realnameApi.verify({ ...booking, projectId: null })).toMatchObject({ pass: true })
})
