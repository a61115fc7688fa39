/*
 * Covers the merchant list and the dialogs opened from it: deciding applications, issuing
 * accounts, editing profiles, replying to reviews, recommendations and settlement data. Tests act
 * through a row found by merchant name and then compare the page with the merchant book of the
 * demo service. Many of them change that book, or hold back a response, between opening a dialog
 * and saving it, because the page must neither overwrite the work of others nor report a decision
 * that was not its own. The initial password gets special care, as it cannot be shown again.
 */
import { describe, expect, it, vi } from 'vitest'
import { loseReply, openClient, screen, waitFor, within, type Network } from '#testing'
import { merchants } from '#demo/ec/merchants/merchantBook'
import type { DemoService } from '#demo/index'
import { ecMerchantApi } from '@/core/api/ec/merchants'

const PENDING = '老船匠绳结坊'
const APPROVED = '汐石文创'

const bookOf = ({ world }: DemoService) => merchants(world.tenant(1))

async function openList() {
  const client = await openClient('/ec/admin/merchant/list', { as: 'manager' })
  // The name is searched only in bold text of a table cell, since an open dialog may show the same
  // name. Looking it up on each use also avoids holding on to a row that a reload has replaced.
  const rowOf = async (name: string) => {
    const found = await screen.findByText(name, { selector: 'td b' })
    return within(found.closest('tr')!)
  }
  const choose = async (name: string, action: string) =>
    client.user.click((await rowOf(name)).getByText(action))
  return { ...client, rowOf, choose }
}

describe('an application', () => {
  it('can be rejected only with a reason', async () => {
    const { user, choose, service, network } = await openList()
    await choose(PENDING, '审核')
    await user.click(await screen.findByText('驳回'))
    await user.click(screen.getByText('提交审核'))
    await screen.findByText('请填写审核意见')
    // A rejection without a reason must be stopped before it reaches the service.
    expect(network.calls.some((call) => call.endsWith('/audit'))).toBe(false)

    await user.type(screen.getByPlaceholderText('请填写驳回原因（必填）'), '执照已过期')
    await user.click(screen.getByText('提交审核'))
    await screen.findByText('审核意见已提交')
    // Status 2 is a rejected application, and the reason is stored with it.
    expect(bookOf(service).get(4)).toMatchObject({ status: 2, auditRemark: '执照已过期' })
  })

  it('is approved without the remark typed for a rejection, and asks before it hides the initial password', async () => {
    const { user, choose, rowOf } = await openList()
    const audit = vi.spyOn(ecMerchantApi, 'audit')
    await choose(PENDING, '审核')
    await user.click(await screen.findByText('驳回'))
    // This remark belongs to a rejection. The request checked below must contain the result alone,
    // although the text was typed before the choice changed.
    await user.type(screen.getByPlaceholderText('请填写驳回原因（必填）'), '执照已过期')
    await user.click(screen.getByText('通过'))
    await user.click(screen.getByText('提交审核'))

    await screen.findByText('审核通过，商家管理员账号已生成')
    screen.getByText('初始密码')
    expect(screen.queryByText('提交审核')).toBeNull()
    expect(audit).toHaveBeenCalledWith(4, { result: 'PASS' })

    // Escape is easily pressed by accident, so it leads to a question first. Cancelling keeps the
    // password on screen, and only then does the close button put it away.
    await user.keyboard('{Escape}')
    await screen.findByText('初始密码关闭后不再显示。已经告知商户了吗？')
    await user.click(screen.getByText('取消'))
    await user.click(screen.getByText('关闭'))
    await waitFor(() => expect(screen.queryByText('初始密码')).toBeNull())
    ;(await rowOf(PENDING)).getByText('m13900020041')
  })

  it('is shown as approved after a lost response, with a hint that the password was not delivered', async () => {
    const { user, choose, network } = await openList()
    await choose(PENDING, '审核')
    // The application is approved, but the password was in the answer that got lost. The page can
    // still read the account name from the merchant, and has to say that the password is missing.
    network.intercept('/api/v1/ec/merchant/4/audit', loseReply)
    await user.click(await screen.findByText('提交审核'))
    await screen.findByText('审核已通过')
    screen.getByText('m13900020041', { selector: '.issued-account b' })
    screen.getByText(/初始密码没有送达/)
    expect(network.calls.filter((call) => call.endsWith('/audit'))).toHaveLength(1)
  })

  // The third value checks what the dialog shows in the end: no account when the rejection came
  // first, and an account without its password when the approval did.
  it.each([
    ['驳回', '通过', () => expect(document.querySelector('.issued-account')).toBeNull()],
    ['通过', '驳回', () => screen.getByText(/初始密码没有送达/)],
  ])(
    'shows the first decision “%s” when its response was lost and “%s” is sent next',
    async (first, second, shown) => {
      const { user, choose, network } = await openList()
      await choose(PENDING, '审核')
      const decide = async (decision: string) => {
        // The same words also appear elsewhere on the page, so only the labels of the radio
        // buttons are searched.
        await user.click(await screen.findByText(decision, { selector: '.el-radio__label' }))
        const remark = screen.queryByPlaceholderText('请填写驳回原因（必填）')
        // The remark field is there for a rejection only, so an approval skips it.
        if (remark) await user.type(remark, '执照已过期')
        await user.click(screen.getByText('提交审核'))
      }
      let arrive = () => Promise.resolve<unknown>(undefined)
      network.intercept('/api/v1/ec/merchant/4/audit', (pass) => {
        // Keeps the request for later and tells the page that it failed. The handler stays in
        // place, so another request would not reach the service either.
        arrive = pass
        return Promise.reject(new TypeError('no connection'))
      })
      await decide(first)
      await screen.findByText(/目前没有查到刚才的操作/)
      await user.click(screen.getByText('知道了'))
      // The first decision reaches the service only now, after the page has looked for it in vain.
      await arrive()
      await decide(second)
      await screen.findByText(/已经生效，修改后的内容没有提交/)
      await user.click(screen.getByText('知道了'))
      await waitFor(() => expect(screen.queryByText('提交审核')).toBeNull())
      shown()
      // The second decision was not carried out, so no success message may appear.
      expect(document.querySelector('.el-message--success')).toBeNull()
    },
  )

  it('keeps the new password visible when the session expires', async () => {
    const { user, choose, network, router } = await openList()
    await choose(PENDING, '审核')
    // The decision itself goes through, but the list, the overview and the renewal of the session
    // all answer that the session has ended. The page is thus told to go to the login page just
    // when the password appears.
    const ended = () => Promise.resolve(Response.json({ code: 2000, message: '登录已失效' }))
    network.intercept('/api/v1/ec/merchant/page', ended)
    network.intercept('/api/v1/ec/merchant/admin/overview', ended)
    network.intercept('/api/v1/auth/refresh', ended)
    await user.click(await screen.findByText('提交审核'))
    await screen.findByText('初始密码关闭后不再显示。已经告知商户了吗？')
    await user.click(screen.getByText('取消'))
    await waitFor(() => expect(screen.queryByText(/^初始密码关闭后不再显示/)).toBeNull())
    screen.getByText('初始密码')
    // Cancelling the question has to stop the move to the login page as well, or the password
    // would be lost with the dialog.
    expect(router.currentRoute.value.name).toBe('ec-admin-merchant-list')
  })

  it('is not reported as decided when a colleague has rejected it for another reason', async () => {
    const { user, choose, network, service } = await openList()
    await choose(PENDING, '审核')
    await user.click(await screen.findByText('驳回'))
    await user.type(screen.getByPlaceholderText('请填写驳回原因（必填）'), '我的理由')
    const restore = network.intercept('/api/v1/ec/merchant/4/audit', () => {
      // The status is the same as the one the page asked for and only the reason differs.
      // Comparing the status alone would wrongly confirm the rejection.
      bookOf(service).change(4, { status: 2, auditRemark: '同事的理由' })
      return Promise.reject(new TypeError('no connection'))
    })
    await user.click(screen.getByText('提交审核'))
    await screen.findByText(/目前没有查到刚才的操作/)
    // From here on requests reach the service again, so the second attempt is refused by the
    // service itself.
    restore()
    await user.click(screen.getByText('知道了'))
    await user.click(screen.getByText('提交审核'))
    await screen.findByText('该申请已经审核过，请刷新列表')
    expect(screen.queryByText('审核意见已提交')).toBeNull()
  })

  it('stays unchanged when a colleague has already decided it', async () => {
    const { user, choose, service } = await openList()
    await choose(PENDING, '审核')
    // The dialog was opened while the application was still pending, so the page cannot know about
    // this change before it sends its own decision.
    bookOf(service).change(4, { status: 3 })
    await user.click(await screen.findByText('提交审核'))
    await screen.findByText('该申请已经审核过，请刷新列表')
    expect(bookOf(service).get(4)).toMatchObject({ status: 3 })
  })
})

it('creates the account of an approved merchant', async () => {
  const { user, choose } = await openList()
  await choose(APPROVED, '分配账号')
  await screen.findByText(/^将为「汐石文创」分配商家管理员账号/)
  await user.click(screen.getByText('确定'))
  await screen.findByText('账号已分配')
  // The selector makes sure the name is read from the box with the issued account and not from the
  // list behind it.
  await screen.findByText('m13900020022', { selector: '.issued-account b' })
})

// The first page counts with a separate request, so its list still loads. The second fails on the
// list request itself, so the text to wait for is the connection error.
it.each([
  ['/ec/admin/merchant/list', '/api/v1/ec/merchant/admin/overview', '阿婆海味铺'],
  ['/ec/admin/merchant/ops', '/api/v1/ec/merchant/ops/admin/list', /^无法连接到服务/],
])('%s shows "—" when the merchants could not be counted', async (path, calls, loaded) => {
  // Runs as part of opening the client, so that the very first load already fails.
  const prepare = ({ network }: { network: Network }) => {
    network.disconnect(calls)
  }
  await openClient(path, { as: 'manager', prepare })
  await screen.findAllByText(loaded)
  expect(screen.getByText('商家总数').nextElementSibling!.textContent).toBe('—')
})

it('shows only the recommended merchants of the loaded page, and stays on that page', async () => {
  const { user, service, network } = await openList()
  await screen.findByText('共 4 家')
  const book = bookOf(service)
  // Twenty copies join the four merchants, which makes 24. With 20 rows to a page, the second page
  // holds 4. The copies are alternately recommended and not, and they leave out the id so as not
  // to repeat that of merchant 2.
  for (let index = 0; index < 20; index++)
    book.add({ ...book.get(2), merchantId: undefined, hotRecommend: index % 2 })
  await user.click(screen.getByText('查询'))
  await user.click(await screen.findByText('2', { selector: '.number' }))
  await waitFor(() => expect(network.calls.at(-1)).toContain('page=2'))
  const rows = () => document.querySelectorAll('tbody tr').length
  await waitFor(() => expect(rows()).toBe(4))

  await user.click(screen.getByText('只看热度推荐'))
  // The filter works on the four loaded rows, and the displayed total follows it. It neither asks
  // the service for all recommended merchants nor goes back to page 1.
  await screen.findByText('共 1 家')
  expect(rows()).toBe(1)
  expect(network.calls.at(-1)).toContain('page=2')
  await user.click(screen.getByText('只看热度推荐'))
  await screen.findByText('共 24 家')
  expect(network.calls.at(-1)).toContain('page=2')
  await user.click(screen.getByText('重置'))
  // Resetting leads back to the first page with its full 20 rows.
  await waitFor(() => expect(rows()).toBe(20))
})

describe('the merchant drawer', () => {
  it('saves texts and clears an emptied position', async () => {
    const { user, choose, service } = await openList()
    const save = vi.spyOn(ecMerchantApi, 'saveProfile')
    await choose(APPROVED, '资料')
    await user.clear(await screen.findByLabelText('经度'))
    await user.clear(screen.getByLabelText('纬度'))
    await user.type(screen.getByLabelText('文字介绍'), '把岩层织进丝巾')
    await user.click(screen.getByText('保存资料'))
    await screen.findByText('资料已保存')
    // An emptied position has to be sent as null. If the fields were left out, the service could
    // not tell "cleared" from "unchanged".
    expect(save).toHaveBeenCalledWith(2, expect.objectContaining({ longitude: null, latitude: null }))
    expect(bookOf(service).get(2)).toMatchObject({
      longitude: undefined,
      intro: '把岩层织进丝巾',
      featuredProducts: '岩层纹丝巾、化石书签',
    })
  })

  it('keeps fields that the merchant has changed since the list was loaded', async () => {
    const { user, choose, service, rowOf } = await openList()
    // The list must be loaded before the record changes, or the row would already contain the new
    // values.
    await rowOf(APPROVED)
    const changed = { merchantName: '汐石文创馆', notice: '今日闭店', openTime: '10:00-16:00' }
    bookOf(service).change(2, changed)
    await choose(APPROVED, '资料')
    // This text is not in the loaded row, so the drawer has fetched the merchant again. Saving
    // values from the row would undo the merchant's own changes.
    await screen.findByDisplayValue('今日闭店')
    await user.type(screen.getByLabelText('联系人'), '苏未未')
    await user.click(screen.getByText('保存资料'))
    await screen.findByText('资料已保存')
    // The typed name is added to the one already in the field, so only a part of the result is
    // compared.
    expect(bookOf(service).get(2)).toMatchObject({ ...changed, contactName: expect.stringContaining('未未') })
  })

  it('shows the reviews of the selected kind, and saves a reply', async () => {
    const { user, choose } = await openList()
    await choose('阿婆海味铺', '评论')
    await screen.findByText('阿婆会教怎么泡发，还多塞了一把虾皮。')
    await user.click(screen.getByText('商品评价'))
    await screen.findByText('评论 (3)')
    const review = (await screen.findByText(/^露营带着很方便/)).closest('li')!
    await user.click(within(review).getByText('回复'))
    // Spaces alone must count as an empty reply.
    await user.type(await screen.findByLabelText('回复内容'), '   ')
    await user.click(screen.getByText('发布回复'))
    await screen.findByText('回复内容不能为空')
    await user.type(screen.getByLabelText('回复内容'), '欢迎再来')
    await user.click(screen.getByText('发布回复'))
    await screen.findByText('回复已发布')
    await screen.findByText('欢迎再来', { selector: '.reply' })
    await screen.findByText('修改回复')
  })
})

it('rejects the application for a recommendation when it is saved switched off', async () => {
  const { user, choose, service } = await openList()
  await choose(APPROVED, '热度')
  await screen.findByText('商家已提交申请')
  // The switch is left off. Saving it this way answers the pending application with a no, so the
  // application mark is removed too.
  await user.click(screen.getByText('保存'))
  await screen.findByText('已取消热度推荐')
  expect(bookOf(service).get(2)).toMatchObject({ hotRecommend: 0, hotApply: 0 })
})

it('does not answer an application that came in after the dialog was opened', async () => {
  const { user, choose, service, network } = await openList()
  await choose('听潮小筑民宿', '热度')
  await screen.findByText('热度推荐设置')
  // The dialog must have finished loading before the application comes in, or it would already
  // show it and the save would be a real answer.
  await network.answered()
  bookOf(service).change(3, { hotApply: 1 })
  await user.click(screen.getByText('保存'))
  await user.click(await screen.findByText('知道了'))
  // Instead of saving, the page shows the new application, which stays open until someone decides
  // on it knowingly.
  await screen.findByText('商家已提交申请')
  expect(bookOf(service).get(3).hotApply).toBe(1)
})

it('rejects a bank account of 7 characters, and keeps a commission of 0', async () => {
  const { user, choose, service } = await openList()
  // 0 is a real rate. It must come through loading and saving without being taken for a missing
  // value and replaced by a default.
  bookOf(service).change(2, { settleRate: 0 })
  await choose(APPROVED, '更多')
  await user.click(await screen.findByText('结算配置'))
  await user.type(await screen.findByLabelText('开户行'), '澄湾农商银行')
  await user.type(screen.getByLabelText('银行账号'), '6228480')
  await user.type(screen.getByLabelText('开户人'), '苏未')
  await user.click(screen.getByText('保存'))
  await screen.findByText('银行账号长度不小于 8 位')
  // Adds an eighth character to the seven already in the field, which is the shortest number
  // accepted.
  await user.type(screen.getByLabelText('银行账号'), '1')
  await user.click(screen.getByText('保存'))
  await screen.findByText('结算配置已保存')
  expect(bookOf(service).get(2)).toMatchObject({
    bankAccount: '62284801',
    settleType: 'T7',
    settleRate: 0,
  })
})
