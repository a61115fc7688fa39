/*
 * Checks that a valid SMS code for a number that is only a profile's contact number can't reset a
 * password, and that the old password still signs in afterwards.
 */
import { expect, it } from 'vitest'
import { callAs, passwordOf } from '#testing'
import { authApi } from '@/core/api/accounts'
import { ecProfileApi } from '@/core/api/ec/visitors'
import { createDemoService } from '../../index'

it('resets a password by the phone number of the account, not by the contact number of a profile', async () => {
  const sent: string[] = []
  await callAs('tourist01', createDemoService({ password: passwordOf, sendSms: (line) => sent.push(line) }))
  const contact = '13612345678'
  await ecProfileApi.save({ phone: contact })
  await authApi.smsCode(contact)
  // Takes the six digits after 验证码 from the last SMS that the service handed to sendSms.
  const code = /验证码 (\d{6})/.exec(sent.at(-1)!)![1]!
  await expect(ecProfileApi.resetPassword(contact, code, 'seaside1')).rejects.toThrow('未绑定账号')
  await authApi.login({ username: 'tourist01', password: passwordOf('tourist01') })
})
