/*
 * Tests the contract ledger of the operations console: recording a contract with or without file
 * recognition, supplementing an existing one, searching and refreshing. Most tests act through the
 * dialog and then compare the contracts stored in the demo backend, not only the messages on the
 * page. Lost replies, delayed uploads and changes by others are simulated through the network and
 * the demo data.
 */
import { expect, it } from 'vitest'
import { contracts } from '#demo/cloud/contractBook'
import { cloudCenterApi } from '@/core/api/cloud'
import { loseReply, openClient, screen, waitFor, within } from '#testing'

const TEXT = `合同编号：HT-9
甲方：临澜古城
签订日期：2027年1月5日
合同总价：9.95元`

const PATH = '/cloud/ops?m=contract'

/**
 * Opens the upload dialog and returns the client with helpers for it. Each call opens a new
 * client, and `added` refers to the ledger as it was before the dialog opened.
 */
async function openDialog() {
  const client = await openClient(PATH, { as: 'admin' })
  // The demo ledger already has contracts. Their number marks where the ones added by the test
  // begin.
  const countBefore = contracts(client.service.world.platform).all().length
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
    // Only clicks. The tests wait for the success message before they read `added`, since saving
    // is asynchronous.
    save: () => client.user.click(dialog.getByRole('button', { name: '保存入台账' })),
    added: () => contracts(client.service.world.platform).all().slice(countBefore),
  }
}

it('fills the form from the recognised file, marks missing fields, and saves both', async () => {
  const { user, dialog, pick, save, added } = await openDialog()
  await user.type(dialog.getByPlaceholderText('合同 / 项目名称'), '票务升级')
  await pick('合同.txt')
  await user.click(dialog.getByRole('button', { name: '开始识别' }))
  // The project name was typed before the recognition, and the text has no such line. The typed
  // name must survive, as the saved contract shows.
  await dialog.findByText('11 项未识别，请手工填写')
  // The first name field belongs to party A. Filling it takes one field off the missing ones, from
  // 11 to 10.
  await user.type(dialog.getAllByPlaceholderText('姓名')[0]!, '顾经理')
  await dialog.findByText('10 项未识别，请手工填写')

  await save()
  await screen.findByText('合同已录入台账')
  // The list must match in length too, so this also proves that one contract was added. The price
  // of 9.95 yuan arrives as 995 cents, and the date is normalised to ISO form.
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

it('saves an unrecognised file with the typed fields, and only once when the response is lost', async () => {
  const { user, dialog, network, pick, save, added } = await openDialog()
  await user.type(dialog.getByPlaceholderText('合同 / 项目名称'), '只存文件 ')
  await pick('合同.txt')
  // The page gets no answer to the creation and can't know whether it succeeded. Success must
  // still be reported, with a single new contract.
  network.intercept('/api/v1/cloud/contract/create', loseReply)
  await save()
  await screen.findByText('合同已录入台账')
  // The recognition was never started, so the level is MANUAL although a file is attached. The
  // trailing space of the typed name is gone.
  expect(added()).toMatchObject([
    { projectName: '只存文件', objectKey: expect.any(String), recognizeLevel: 'MANUAL' },
  ])
  expect(added()[0]!.contractNo).toBeUndefined()
})

it('ignores the recognition of a file that is no longer selected', async () => {
  const { user, dialog, network, pick, save, added } = await openDialog()
  // Replaced by the resolver of the pending upload once the request arrives. Until it is called,
  // the upload hangs.
  let sendResponse = () => {}
  network.intercept('/api/v1/cloud/contract/upload', async (pass) => {
    await new Promise<void>((resolve) => (sendResponse = resolve))
    return pass()
  })
  await pick('旧合同.txt')
  await user.click(dialog.getByRole('button', { name: '开始识别' }))
  // Removes the file while its upload is still pending, so that the response comes too late.
  await user.click(document.querySelector('.el-upload-list .el-icon--close')!)
  sendResponse()
  await waitFor(() =>
    expect(dialog.getByRole('button', { name: '开始识别' })).toHaveProperty('disabled', true),
  )
  await user.type(dialog.getByPlaceholderText('合同 / 项目名称'), '手工录入')
  await save()
  await screen.findByText('合同已录入台账')
  expect(added()[0]).toMatchObject({ projectName: '手工录入', recognizeLevel: 'MANUAL' })
  // The late upload must not attach its file to the manually entered contract.
  expect(added()[0]!.objectKey).toBeUndefined()
})

it('saves the file selected last', async () => {
  const { dialog, pick, save, added, user } = await openDialog()
  await user.type(dialog.getByPlaceholderText('合同 / 项目名称'), '换过文件')
  await pick('first.txt')
  await pick('second.txt')
  await dialog.findByText('second.txt')
  // The second file has to replace the first in the list, not join it.
  await waitFor(() => expect(dialog.queryByText('first.txt')).toBeNull())
  await save()
  await screen.findByText('合同已录入台账')
  // Reads the name from the API's contract list, as a client would see it, and finds the contract
  // by its ID.
  const rows = await cloudCenterApi.contractList()
  expect(rows.find(({ id }) => id === added()[0]!.id)!.fileName).toBe('second.txt')
})

it('reuses the uploaded file when the same contract is sent again', async () => {
  const { dialog, network, pick, save, added, user } = await openDialog()
  await user.type(dialog.getByPlaceholderText('合同 / 项目名称'), '再次提交')
  await pick('合同.txt')
  // Cuts off only the creation. The upload before it succeeds, so the file is already stored when
  // the first attempt fails.
  const reconnect = network.disconnect('/api/v1/cloud/contract/create')
  await save()
  await user.click(await screen.findByText('知道了'))
  reconnect()
  // The button is disabled while saving. A click before it is enabled again would have no effect.
  await waitFor(() => expect(dialog.getByText('保存入台账').closest('button')!.disabled).toBe(false))
  await save()
  await screen.findByText('合同已录入台账')
  expect(added()).toHaveLength(1)
  // Two attempts to save, but one upload: the second attempt must use the file from the first.
  expect(network.calls.filter((call) => call.endsWith('/contract/upload'))).toHaveLength(1)
})

it('keeps the amount and date that a colleague has changed meanwhile', async () => {
  const { user, service } = await openClient(PATH, { as: 'admin' })
  const row = within((await screen.findByText('临澜古城智慧票务项目')).closest('tr')!)
  const contract = contracts(service.world.platform).where(({ tenantId }) => tenantId === 3)[0]!
  // Changes the stored contract after the list was loaded, so the row on the page holds outdated
  // values. Sending those back would undo the colleague's change.
  Object.assign(contract, { amountCent: 2_500_000, nodeFinalCheck: '2027-05-06' })
  await user.click(row.getByText('补录'))
  await user.type(await screen.findByLabelText('备注'), '已回访')
  await user.click(screen.getByText('保存入台账'))
  await screen.findByText('合同信息已更新')
  expect(contract).toMatchObject({ amountCent: 2_500_000, nodeFinalCheck: '2027-05-06', remark: '已回访' })
})

it('searches the whole ledger again when the search text is replaced or cleared', async () => {
  const { user } = await openClient(PATH, { as: 'admin' })
  const search = await screen.findByPlaceholderText(/^搜索合同编号/)
  await screen.findByText('7 / 7 份')
  // Enter starts the search, and the total shrinks with it from 7 to 1.
  await user.type(search, '古城{Enter}')
  await screen.findByText('1 / 1 份')
  await user.clear(search)
  await screen.findByText('7 / 7 份')
  await user.type(search, '古城{Enter}')
  await screen.findByText('1 / 1 份')
  // Selects the whole text, so the next input replaces it in one go. The new word doesn't contain
  // the old one, so the results for the old one are not sufficient.
  await user.tripleClick(search)
  await user.keyboard('汀兰')
  await screen.findByText('汀兰湿地公园智慧票务项目')
  // Appended to the previous word. The longer text matches nothing.
  await user.keyboard('没有')
  await screen.findByText('没有符合条件的合同')
})

it('reports a failed refresh when only the summary could not be loaded', async () => {
  const { user, network } = await openClient(PATH, { as: 'admin' })
  await screen.findByText('7 / 7 份')
  // The list itself can still be loaded, so the refresh fails only in part.
  network.disconnect('/api/v1/cloud/contract/summary')
  await user.click(screen.getByTitle('点击刷新当前栏目'))
  await screen.findByText('无法连接到服务，请确认后端已启动')
  expect(screen.queryByText('已刷新「合同中心」')).toBeNull()
})
