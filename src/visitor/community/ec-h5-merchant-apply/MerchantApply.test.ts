/*
 * Tests the merchant application, first the form's check and conversion as plain functions, then
 * the whole page against the demo service. The page tests are split into guests, who find their
 * application by the number stored on the device, and signed-in visitors, whose application
 * belongs to their account. Several tests hold back or lose a response, to show that the
 * application is neither lost nor stored twice. They compare the screen with the demo data or with
 * the recorded network calls.
 */
import { describe, expect, it } from 'vitest'
import { loseReply, loseReplyAndRecord, openClient, screen, waitFor } from '#testing'
import { users } from '#demo/accounts/users'
import { merchants, type Merchant } from '#demo/ec/merchants/merchantBook'
import type { DemoService } from '#demo/index'
import { applyProblem, emptyForm, writeOf, type ApplyForm } from './applyForm'

const PATH = '/ec/h5/merchant-apply'
const NUMBER_KEY = 'ec_merchant_apply_no'

/**
 * A complete and valid form. The cases below override single fields, so a reported problem can
 * only come from those.
 */
const filled: ApplyForm = {
  ...emptyForm(),
  categoryCode: 'LOCAL_PRODUCT',
  merchantName: '林婶虾干',
  contactName: '林婶',
  contactPhone: '13977001234',
  featuredProducts: '虾干',
  address: '码头街 20 号',
}

it.each<[string, Partial<ApplyForm>, boolean, object | undefined]>([
  [
    'only the first of two missing fields',
    { categoryCode: '', merchantName: '' },
    false,
    { categoryCode: '请选择经营业态' },
  ],
  ['a name of blanks', { contactName: '  ' }, true, { contactName: '请填写联系人姓名' }],
  [
    'a phone number of ten digits',
    { contactPhone: '1397700123' },
    true,
    { contactPhone: '请填写正确的 11 位手机号' },
  ],
  [
    'a number that is no mobile number',
    { contactPhone: '12977001234' },
    true,
    { contactPhone: '请填写正确的 11 位手机号' },
  ],
  ['a missing consent', {}, false, { confirmed: '请先勾选信息真实性确认' }],
  ['nothing in a complete form', {}, true, undefined],
])('applyProblem reports %s', (_name, fields, confirmed, problem) => {
  // `toEqual` compares the whole object, so a second reported field would fail. In the first case
  // the category and the name are both empty, and only the category may be named.
  expect(applyProblem({ ...filled, ...fields }, confirmed)).toEqual(problem)
})

it('writeOf uses the address when the landmark is empty, and leaves out missing pictures', () => {
  expect(writeOf(filled)).toMatchObject({ navAddress: '码头街 20 号', longitude: '' })
  expect(writeOf({ ...filled, navAddress: '灯塔' })).toMatchObject({ navAddress: '灯塔' })
  // The key itself must be missing, not just hold an empty text.
  expect(writeOf(filled)).not.toHaveProperty('coverImage')
  expect(writeOf({ ...filled, licenseUrl: '/a.png' })).toHaveProperty('licenseUrl', '/a.png')
})

/**
 * Changes the demo application with the ID 4, which the tests of signed-in visitors use as the
 * visitor's own.
 */
const applicationOf = ({ world }: DemoService, fields: Partial<Merchant>) =>
  merchants(world.tenant(1)).change(4, { ...fields })

type User = Awaited<ReturnType<typeof openClient>>['user']

/**
 * Fills in what `applyProblem` requires and ticks the consent, but doesn't submit. The first step
 * waits, because the categories have to be loaded before one can be clicked.
 */
async function fill(user: User) {
  await user.click(await screen.findByText('土特产'))
  await user.type(screen.getByLabelText(/^商家名称/), filled.merchantName)
  await user.type(screen.getByLabelText(/^联系人姓名/), filled.contactName)
  await user.type(screen.getByLabelText(/^联系电话/), filled.contactPhone)
  await user.type(screen.getByLabelText(/^特色产品/), filled.featuredProducts)
  await user.type(screen.getByLabelText(/^店铺地址/), filled.address)
  await user.click(screen.getByText(/^我确认所填信息真实有效/))
}

const photo = () => new File([new Uint8Array([0x89, 0x50, 0x4e, 0x47])], '店.png', { type: 'image/png' })

describe('a guest', () => {
  it('applies with a photo, and sees the progress by the number that is stored on the phone', async () => {
    const { user, service } = await openClient(PATH)
    await fill(user)
    await user.upload(screen.getByLabelText('上传照片'), photo())
    // The form can't be submitted during an upload, so the test has to wait for its end.
    await screen.findByText('门店照片已上传')
    await user.click(screen.getByText('提交入驻申请'))

    await screen.findByText('入驻申请已提交')
    const applyNo = localStorage.getItem(NUMBER_KEY)!
    // Finding the record by the stored number proves that the device has kept the number of this
    // very application.
    const [application] = merchants(service.world.tenant(1)).where((one) => one.applyNo === applyNo)
    expect(application).toMatchObject({
      merchantName: '林婶虾干',
      coverImage: expect.stringMatching(/^\/api/),
    })

    await user.click(screen.getByText('查进度'))
    await screen.findByText('待审核')
    // An application found by its number is shown without contact data, as anyone could type that
    // number.
    expect(screen.queryByText(/13977001234/)).toBeNull()
  })

  it('can load the business categories again after a connection failure', async () => {
    // Replaced in `prepare`, because the network must be cut before the page makes its first call.
    let connect = () => {}
    const { user } = await openClient(PATH, {
      prepare: ({ network }) => {
        connect = network.disconnect('/api/v1/ec/merchant/categories')
      },
    })
    const reloadButton = await screen.findByText('重新加载')
    connect()
    await user.click(reloadButton)
    await screen.findByText('土特产')
  })

  it('can’t submit the application while a photo is uploading', async () => {
    const { user, network } = await openClient(PATH)
    await fill(user)
    // Replaced as soon as the upload call arrives. Until the test calls it, the upload stays
    // unfinished.
    let finishUpload = () => {}
    network.intercept('/api/v1/ec/merchant/apply/upload', async (pass) => {
      await new Promise<void>((resolve) => (finishUpload = resolve))
      return pass()
    })
    await user.upload(screen.getByLabelText('上传照片'), photo())
    // Tries both ways to submit: a click on the button, which shows the upload state now, and
    // Enter in a text field.
    await user.click(await screen.findByText('图片上传中…'))
    await user.type(screen.getByLabelText(/^商家名称/), '{Enter}')
    finishUpload()
    await screen.findByText('门店照片已上传')
    // Checked only after the upload has ended, so that a submission merely postponed until then
    // would be noticed too.
    expect(network.calls).not.toContain('POST /api/v1/ec/merchant/apply')
    await screen.findByText('提交入驻申请')
  })

  it('finds the application after leaving the page before the response', async () => {
    const { user, router, network } = await openClient(PATH)
    await fill(user)
    let respond = () => {}
    network.intercept('/api/v1/ec/merchant/apply', async (pass) => {
      // The service has stored the application at this point. Only its reply is held back.
      const reply = await pass()
      await new Promise<void>((resolve) => (respond = resolve))
      return reply
    })
    await user.click(screen.getByText('提交入驻申请'))
    await screen.findByText('提交中…')
    await router.push('/ec/h5/mine')
    // The reply arrives after the user has left the page, and the number must be stored all the
    // same.
    respond()
    await waitFor(() => expect(localStorage.getItem(NUMBER_KEY)).toMatch(/^SQ/))
    await router.push(PATH)
    await user.click(await screen.findByText('入驻进度'))
    await screen.findByText('待审核')
  })

  it('is told that a phone number belongs to another account, and keeps the form', async () => {
    const { user } = await openClient(PATH)
    await fill(user)
    const phone = screen.getByLabelText<HTMLInputElement>(/^联系电话/)
    await user.clear(phone)
    // This number has a valid form, so it passes `applyProblem` and the refusal comes from the
    // service.
    await user.type(phone, '13900010003')
    await user.click(screen.getByText('提交入驻申请'))
    await screen.findByText('该手机号已绑定其他账号，请换一个')
    expect(phone.value).toBe('13900010003')
  })

  it('is told that an application number does not exist', async () => {
    const { user, network } = await openClient(PATH)
    await user.click(await screen.findByText('入驻进度'))
    await user.type(await screen.findByPlaceholderText('如：SQ20261005001'), 'SQ20990101001{Enter}')
    await screen.findByText('单号不存在，请检查后重试')
    // Guests must not cause a call for their own application, because it would ask them to sign
    // in.
    expect(network.calls.some((call) => call.includes('my-application'))).toBe(false)
  })
})

describe('a signed-in visitor', () => {
  const open = (fields: Partial<Merchant>) =>
    openClient(PATH, {
      as: 'tourist01',
      // The application must belong to the visitor before the page opens, because the page looks
      // it up by the account.
      prepare({ service }) {
        applicationOf(service, { applicantId: 9, ...fields })
      },
    })

  it('corrects a returned application, and has to type only the phone number again', async () => {
    // Status 3 is `INCOMPLETE` in `progress.ts`, one of the two for which `isReturned` is true.
    const { user } = await open({ status: 3, auditRemark: '请补门店照片' })
    await user.click(await screen.findByText('入驻进度'))
    await screen.findByText('平台意见：请补门店照片')
    await user.click(screen.getByText('按意见修改并重新提交'))
    expect(screen.getByLabelText<HTMLInputElement>(/^商家名称/).value).toBe('老船匠绳结坊')
    // `formFor` leaves the phone number empty on purpose of the form's rule, while the shop name
    // is taken over.
    expect(screen.getByLabelText<HTMLInputElement>(/^联系电话/).value).toBe('')
  })

  it('is signed out first, and then gets the login page of the merchant workbench', async () => {
    // The merchant account has another user ID than the visitor, so the visitor's session has to
    // end before the workbench can be opened.
    const { user, router, auth } = await open({ status: 1, userId: 77, merchantAccount: 'm13900020041' })
    await user.click(await screen.findByText('入驻进度'))
    await screen.findByText('m13900020041')
    await user.click(screen.getByText('去商家工作台登录'))
    await user.click(await screen.findByText('退出并登录'))
    await waitFor(() => expect(router.currentRoute.value.path).toBe('/login/ec-merchant'))
    expect(auth.isLogin).toBe(false)
    expect(router.currentRoute.value.query.redirect).toBe('/ec/merchant/dashboard')
  })

  it('opens the workbench directly when the visitor account has become the merchant account', async () => {
    const { user, router, service } = await openClient(PATH, { as: 'tourist01' })
    const tourist = users(service.world.platform).where(({ username }) => username === 'tourist01')[0]!
    // The role changes after the page was opened, so the running session began as that of a plain
    // visitor.
    tourist.roleCode = 'MERCHANT'
    // Here the application's user ID is the visitor's own, so no sign-out is needed, unlike in the
    // test above.
    applicationOf(service, { status: 1, userId: tourist.userId, merchantAccount: 'tourist01' })
    await user.click(await screen.findByText('入驻进度'))
    await user.click(await screen.findByText('进入商家工作台'))
    await waitFor(() => expect(router.currentRoute.value.path).toBe('/ec/merchant/dashboard'))
  })

  it('applies once when the response is lost', async () => {
    const { user, network, service } = await openClient(PATH, { as: 'tourist01' })
    await fill(user)
    // The service handles the call, but the page gets no answer. It still has to reach the
    // receipt.
    network.intercept('/api/v1/ec/merchant/apply', loseReply)
    await user.click(screen.getByText('提交入驻申请'))
    await screen.findByText('入驻申请已提交')
    const applications = merchants(service.world.tenant(1)).where(
      ({ merchantName }) => merchantName === '林婶虾干',
    )
    screen.getByText(applications[0]!.applyNo!)
    // One record means that the page has looked up the result instead of sending the form again.
    expect(applications).toHaveLength(1)
  })

  it('gets the receipt by "查询结果" when the result could not be read at first', async () => {
    const { user, network, service } = await openClient(PATH, { as: 'tourist01' })
    await fill(user)
    // The lookup of the own application fails as well, until `reconnect` is called. So the page
    // can't find out the result by itself, and has to offer a button for it.
    const reconnect = loseReplyAndRecord(
      network,
      '/api/v1/ec/merchant/apply',
      '/api/v1/ec/merchant/my-application',
    )
    await user.click(screen.getByText('提交入驻申请'))
    await user.click(await screen.findByText('知道了'))
    reconnect()
    await user.click(await screen.findByText('查询结果'))
    await screen.findByText('入驻申请已提交')
    const [application] = merchants(service.world.tenant(1)).where(
      ({ merchantName }) => merchantName === '林婶虾干',
    )
    screen.getByText(application!.applyNo!)
  })
})
