import { describe, expect, it } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'
import { agencies } from '#demo/agencies/agencyBook'
import type { DemoService } from '#demo/index'

const PATH = '/admin/agency'

const rowOf = async (name: string) => within((await screen.findByText(name)).closest('tr')!)
const kept = ({ world }: DemoService) => agencies(world.tenant(1)).all()

async function openForm(options?: Parameters<typeof openClient>[1]) {
  const client = await openClient(PATH, { as: 'manager', ...options })
  await client.user.click(await screen.findByText('开通旅行社'))
  await client.user.type(await screen.findByLabelText('旅行社名称'), '听潮假期')
  await client.user.type(screen.getByLabelText('旅行社编码'), 'tingchao')
  return client
}

describe('a new agency', () => {
  it('can sign in at once, by SMS on the phone of its contact', async () => {
    const { user, service, messages } = await openForm()
    await user.type(screen.getByLabelText('联系电话'), '13800002222')
    await user.type(screen.getByLabelText('授信额度'), '5000')
    await user.click(screen.getByText('保存'))
    ;(await rowOf('听潮假期')).getByText('¥5000.00', { selector: 'td:nth-child(6) *' })

    const post = async (path: string, body: object) => {
      const init = { method: 'POST', body: JSON.stringify(body) }
      return (await service.fetch(new Request(`http://localhost/api/v1/auth/${path}`, init))).json()
    }
    await post('smsCode', { phone: '13800002222' })
    const smsCode = messages.at(-1)!.match(/\d{6}/g)!.at(-1)
    const { data } = await post('loginBySms', { phone: '13800002222', smsCode })
    expect(data.user).toMatchObject({ username: 'tingchao', roleCode: 'AGENCY' })
  })

  it('is opened once, also when the answer gets lost', async () => {
    const { user, network, service } = await openForm()
    const restore = network.intercept('/api/v1/agency', (pass) => {
      restore()
      return loseReply(pass)
    })
    await user.click(screen.getByText('保存'))
    await screen.findByText('旅行社已开通')
    expect(kept(service).filter(({ shortCode }) => shortCode === 'tingchao')).toHaveLength(1)
  })

  it('keeps the form when its code is taken', async () => {
    const { user } = await openForm()
    await user.clear(screen.getByLabelText('旅行社编码'))
    await user.type(screen.getByLabelText('旅行社编码'), 'haijia')
    await user.click(screen.getByText('保存'))
    await screen.findByText('「haijia」已被使用，请换一个')
    expect(screen.getByLabelText<HTMLInputElement>('旅行社名称').value).toBe('听潮假期')
  })

  it('needs a ticket type in every line that isn’t for all of them', async () => {
    const { user, service } = await openForm()
    await user.click(screen.getByText('添加票型'))
    await user.click(screen.getByText('保存'))
    await screen.findByText('请为每条「指定票型」选择票型')
    expect(kept(service)).toHaveLength(3)
  })
})

it('keeps the phone on record when none is typed, and clears what was emptied', async () => {
  const { user, service } = await openClient(PATH, { as: 'manager' })
  await user.click((await rowOf('同行国际旅行社')).getByText('编辑'))
  await user.clear(await screen.findByLabelText('备注'))
  await user.click(screen.getByText('保存'))
  await screen.findByText('旅行社已更新')
  expect(kept(service)[0]).toMatchObject({ phone: '13900010008', remark: undefined })
  expect(kept(service)[0]!.tickets).toHaveLength(3)
})

it('says so when only the business licence didn’t arrive', async () => {
  const { user, network } = await openForm()
  network.disconnect('/api/v1/agency/')
  const picture = new File(['…'], 'licence.png', { type: 'image/png' })
  await user.upload(document.querySelector<HTMLInputElement>('input[type="file"]')!, picture)
  await user.click(screen.getByText('保存'))
  await screen.findByText(/^保存成功，但营业执照上传失败：/)
  await screen.findByText('旅行社已开通')
})

it('stops an agency at once, and removes it after asking', async () => {
  const { user, service } = await openForm()
  await user.click(screen.getByText('保存'))
  await user.click((await rowOf('听潮假期')).getByText('停用'))
  await waitFor(async () => (await rowOf('听潮假期')).getByText('启用', { selector: 'button *' }))
  await user.click((await rowOf('听潮假期')).getByText('删除'))
  await screen.findByText('确认停用并删除「听潮假期」？')
  await user.click(screen.getByText('确定'))
  await waitFor(() => expect(kept(service)).toHaveLength(3))
})

it('is only to be read by those who may not manage agencies', async () => {
  await openClient(PATH, { as: 'finance01' })
  const row = await rowOf('海岬假日旅行社')
  row.getByText('查看')
  expect(row.queryByText('编辑')).toBeNull()
  expect(screen.queryByText('开通旅行社')).toBeNull()
})
