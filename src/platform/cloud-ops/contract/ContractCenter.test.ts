import { expect, it } from 'vitest'
import { contracts } from '#demo/cloud/contractBook'
import { loseReply, openClient, screen, waitFor, within } from '#testing'

const TEXT = `合同编号：HT-9
甲方：临澜古城
签订日期：2027年1月5日
合同总价：9.95元`

async function openDialog() {
  const client = await openClient('/cloud/ops?m=contract', { as: 'admin' })
  const known = contracts(client.service.world.platform).all().length
  await client.user.click(await screen.findByRole('button', { name: '上传合同' }))
  const dialog = within(await screen.findByRole('dialog', { name: '上传合同电子版' }))
  const pick = (name: string, text = TEXT) =>
    client.user.upload(
      document.querySelector<HTMLInputElement>('[role=dialog] input[type=file]')!,
      new File([text], name, { type: 'text/plain' }),
    )
  return {
    ...client,
    dialog,
    pick,
    save: () => client.user.click(dialog.getByRole('button', { name: '保存入台账' })),
    added: () => contracts(client.service.world.platform).all().slice(known),
  }
}

it('fills the form from the file, marks what is missing, and keeps both', async () => {
  const { user, dialog, pick, save, added } = await openDialog()
  await user.type(dialog.getByPlaceholderText('合同 / 项目名称'), '票务升级')
  await pick('合同.txt')
  await user.click(dialog.getByRole('button', { name: '开始识别' }))
  await dialog.findByText('11 项未识别，请手工填写')
  await user.type(dialog.getAllByPlaceholderText('姓名')[0]!, '顾经理')
  await dialog.findByText('10 项未识别，请手工填写')

  await save()
  await screen.findByText('合同已录入台账')
  expect(added()).toMatchObject([
    {
      contractNo: 'HT-9',
      projectName: '票务升级',
      partyAContact: '顾经理',
      signDate: '2027-01-05',
      amountCent: 995,
      tenantId: 3,
      objectKey: expect.any(String),
      recognizeLevel: 'PARTIAL',
    },
  ])
})

it('stores a file that nobody had recognised, leaves what was typed, and adds one contract though the answer was lost', async () => {
  const { user, dialog, network, pick, save, added } = await openDialog()
  await user.type(dialog.getByPlaceholderText('合同 / 项目名称'), '只存文件')
  await pick('合同.txt')
  network.intercept('/api/v1/cloud/contract/create', loseReply)
  await save()
  await screen.findByText('合同已录入台账')
  expect(added()).toMatchObject([
    { projectName: '只存文件', objectKey: expect.any(String), recognizeLevel: 'MANUAL' },
  ])
  expect(added()[0]!.contractNo).toBeUndefined()
})

it('drops what was recognised in a file that is chosen no more', async () => {
  const { user, dialog, network, pick, save, added } = await openDialog()
  let answer = () => {}
  network.intercept('/api/v1/cloud/contract/upload', async (pass) => {
    await new Promise<void>((resolve) => (answer = resolve))
    return pass()
  })
  await pick('旧合同.txt')
  await user.click(dialog.getByRole('button', { name: '开始识别' }))
  await user.click(document.querySelector('.el-upload-list .el-icon--close')!)
  answer()
  await waitFor(() =>
    expect(dialog.getByRole('button', { name: '开始识别' })).toHaveProperty('disabled', true),
  )
  await user.type(dialog.getByPlaceholderText('合同 / 项目名称'), '手工录入')
  await save()
  await screen.findByText('合同已录入台账')
  expect(added()[0]).toMatchObject({ projectName: '手工录入', recognizeLevel: 'MANUAL' })
  expect(added()[0]!.objectKey).toBeUndefined()
})
