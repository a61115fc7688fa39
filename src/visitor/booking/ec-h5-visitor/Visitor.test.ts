/*
 * Works through the saved travellers page as a visitor would: add, correct, edit and delete, then
 * a lost reply, leaving a half-filled form, and a guest's view. The list shows masked names, a
 * first character followed by asterisks, so the tests look for those after saving and for full
 * names only in the form and its messages.
 */
import { expect, test } from 'vitest'
import { loseReply, openClient, screen, waitFor } from '#testing'

test('the traveller page saves a child with its guardian, changes it, and deletes it', async () => {
  const { user } = await openClient('/ec/h5/visitor', { as: 'tourist01', now: '2027-03-09 09:00' })
  // This traveller exists from the start and stays first in the list, which is why the new one is
  // found at index 1 below.
  await screen.findByText('叶**')
  await user.click(screen.getByText('+ 新增出行人'))
  await user.type(await screen.findByLabelText('姓名'), '李小满')
  // Born on 2019-01-01, so 8 years old on the test's date, and a guardian is required. The spaces
  // are accepted, but the last digit is a wrong check digit.
  await user.type(screen.getByLabelText('证件号'), '110105 20190101 0041')
  await user.click(screen.getByText('保存'))
  await screen.findByText('未满 14 周岁须填写监护人姓名')

  await user.type(screen.getByLabelText('监护人姓名'), '李安娜')
  await user.click(screen.getByText('保存'))
  // The refusal must leave the form open with what was typed.
  await screen.findByText('「李小满」的身份证号不正确，请核对')
  expect(screen.getByLabelText<HTMLInputElement>('监护人姓名').value).toBe('李安娜')

  // Replaces only the last digit: 0041 becomes 0040, which has the correct check digit.
  await user.type(screen.getByLabelText('证件号'), '{Backspace}0')
  await user.click(screen.getByText('保存'))
  await screen.findByText('未成年')
  screen.getByText('监护人：李**')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())

  await user.click(screen.getAllByText('编辑')[1]!)
  await screen.findByText('编辑出行人')
  // `type` appends to what a field holds, so the result 欧*** also shows that editing starts with
  // an empty name, not with the masked one.
  await user.type(screen.getByLabelText('姓名'), '欧阳安娜')
  await user.type(screen.getByLabelText('证件号'), '110105199003070025')
  await user.click(screen.getByText('保存'))
  await screen.findByText('欧***')
  expect(screen.queryByText('李**')).toBeNull()

  await user.click(screen.getAllByText('删除')[1]!)
  await user.click(await screen.findByText('确定'))
  await waitFor(() => expect(screen.queryByText('欧***')).toBeNull())
})

test('the traveller page saves a new traveller only once when the reply is lost', async () => {
  const { network, user } = await openClient('/ec/h5/visitor', { as: 'tourist01', now: '2027-03-09 09:00' })
  await user.click(await screen.findByText('+ 新增出行人'))
  await user.type(await screen.findByLabelText('姓名'), '欧阳安娜')
  await user.type(screen.getByLabelText('证件号'), '110105199003070025')
  // The interception stays until the end, so a repeated save would lose its reply as well. The
  // traveller can appear only because the page finds it in the saved list.
  network.intercept('/api/v1/realname/visitor/save', loseReply)
  await user.click(screen.getByText('保存'))
  await screen.findByText('欧***')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(network.calls.filter((call) => call.includes('/visitor/save'))).toHaveLength(1)
})

test('the traveller page asks before "back" discards a half-typed traveller', async () => {
  const { user } = await openClient('/ec/h5/visitor', { as: 'tourist01' })
  await user.click(await screen.findByText('+ 新增出行人'))
  await user.type(await screen.findByLabelText('姓名'), '打了一半')
  // Escape takes the same way out as "back". The first round keeps the form and its text, the
  // second one discards them.
  await user.keyboard('{Escape}')
  await user.click(await screen.findByText('继续填写'))
  await waitFor(() => expect(screen.queryByText('继续填写')).toBeNull())
  expect(screen.getByLabelText<HTMLInputElement>('姓名').value).toBe('打了一半')

  await user.keyboard('{Escape}')
  await user.click(await screen.findByText('放弃'))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
})

test('the traveller page asks guests to sign in', async () => {
  // Without `as` the client is opened by a guest. The page must not even request travellers,
  // because that request needs a user id.
  const { network } = await openClient('/ec/h5/visitor')
  await screen.findByText('登录后管理常用出行人')
  expect(network.calls.filter((call) => call.includes('realname'))).toEqual([])
})
