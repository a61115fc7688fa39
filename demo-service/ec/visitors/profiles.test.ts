import { expect, it } from 'vitest'
import { callAs, passwordOf } from '#testing'
import { authApi } from '@/core/api/accounts'
import { ecProfileApi } from '@/core/api/ec/visitors'
import { createDemoService } from '../../index'

it('resets the password of the phone that signs in, not of one that a profile names for contact', async () => {
  const sent: string[] = []
  await callAs('tourist01', createDemoService({ password: passwordOf, tell: (line) => sent.push(line) }))
  const contact = '13612345678'
  await ecProfileApi.save({ phone: contact })
  await authApi.smsCode(contact)
  const code = /验证码 (\d{6})/.exec(sent.at(-1)!)![1]!
  await expect(ecProfileApi.resetPassword(contact, code, 'seaside1')).rejects.toThrow('未绑定账号')
  await authApi.login({ username: 'tourist01', password: passwordOf('tourist01') })
})
