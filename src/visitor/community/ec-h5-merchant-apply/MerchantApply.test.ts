import { describe, expect, it } from 'vitest'
import { loseReply, loseTrack, openClient, screen, waitFor } from '#testing'
import { users } from '#demo/accounts/users'
import { merchants, type Merchant } from '#demo/ec/merchants/merchantBook'
import type { DemoService } from '#demo/index'
import { applyProblem, emptyForm, writeOf, type ApplyForm } from './applyForm'

const PATH = '/ec/h5/merchant-apply'
const NUMBER_KEY = 'ec_merchant_apply_no'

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
    'nothing but the first',
    { categoryCode: '', merchantName: '' },
    false,
    { categoryCode: '请选择经营业态' },
  ],
  ['blanks', { contactName: '  ' }, true, { contactName: '请填写联系人姓名' }],
  ['ten digits', { contactPhone: '1397700123' }, true, { contactPhone: '请填写正确的 11 位手机号' }],
  ['no mobile number', { contactPhone: '12977001234' }, true, { contactPhone: '请填写正确的 11 位手机号' }],
  ['a missing consent', {}, false, { confirmed: '请先勾选信息真实性确认' }],
  ['nothing when all is there', {}, true, undefined],
])('complains of %s', (_name, fields, confirmed, problem) => {
  expect(applyProblem({ ...filled, ...fields }, confirmed)).toEqual(problem)
})

it('sends the address as the landmark unless there is one, and no pictures that were taken out', () => {
  expect(writeOf(filled)).toMatchObject({ navAddress: '码头街 20 号', longitude: '' })
  expect(writeOf({ ...filled, navAddress: '灯塔' })).toMatchObject({ navAddress: '灯塔' })
  expect(writeOf(filled)).not.toHaveProperty('coverImage')
  expect(writeOf({ ...filled, licenseUrl: '/a.png' })).toHaveProperty('licenseUrl', '/a.png')
})

const applicationOf = ({ world }: DemoService, fields: Partial<Merchant>) =>
  merchants(world.tenant(1)).change(4, { ...fields })

type User = Awaited<ReturnType<typeof openClient>>['user']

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
  it('applies with a photo, and follows the application by the number that this phone keeps', async () => {
    const { user, service } = await openClient(PATH)
    await fill(user)
    await user.upload(screen.getByLabelText('上传照片'), photo())
    await screen.findByText('门店照片已上传')
    await user.click(screen.getByText('提交入驻申请'))

    await screen.findByText('入驻申请已提交')
    const applyNo = localStorage.getItem(NUMBER_KEY)!
    const [filed] = merchants(service.world.tenant(1)).where((one) => one.applyNo === applyNo)
    expect(filed).toMatchObject({ merchantName: '林婶虾干', coverImage: expect.stringMatching(/^\/api/) })

    await user.click(screen.getByText('查进度'))
    await screen.findByText('待审核')
    expect(screen.queryByText(/13977001234/)).toBeNull()
  })

  it('gets the kinds of business after a lost line: without one nobody can apply', async () => {
    let connect = () => {}
    const { user } = await openClient(PATH, {
      prepare: ({ network }) => void (connect = network.disconnect('/api/v1/ec/merchant/categories')),
    })
    const again = await screen.findByText('重新加载')
    connect()
    await user.click(again)
    await screen.findByText('土特产')
  })

  it('can send the application only with the photo that is on its way', async () => {
    const { user, network } = await openClient(PATH)
    await fill(user)
    let arrive = () => {}
    network.intercept('/api/v1/ec/merchant/apply/upload', async (pass) => {
      await new Promise<void>((resolve) => (arrive = resolve))
      return pass()
    })
    await user.upload(screen.getByLabelText('上传照片'), photo())
    await user.click(await screen.findByText('图片上传中…'))
    await user.type(screen.getByLabelText(/^商家名称/), '{Enter}')
    arrive()
    await screen.findByText('门店照片已上传')
    expect(network.calls).not.toContain('POST /api/v1/ec/merchant/apply')
    await screen.findByText('提交入驻申请')
  })

  it('who leaves before the answer finds the application all the same', async () => {
    const { user, router, network } = await openClient(PATH)
    await fill(user)
    let answer = () => {}
    network.intercept('/api/v1/ec/merchant/apply', async (pass) => {
      const reply = await pass()
      await new Promise<void>((resolve) => (answer = resolve))
      return reply
    })
    await user.click(screen.getByText('提交入驻申请'))
    await screen.findByText('提交中…')
    await router.push('/ec/h5/mine')
    answer()
    await waitFor(() => expect(localStorage.getItem(NUMBER_KEY)).toMatch(/^SQ/))
    await router.push(PATH)
    await user.click(await screen.findByText('入驻进度'))
    await screen.findByText('待审核')
  })

  it('who names the phone of a seller is told so, and keeps what was typed', async () => {
    const { user } = await openClient(PATH)
    await fill(user)
    const phone = screen.getByLabelText<HTMLInputElement>(/^联系电话/)
    await user.clear(phone)
    await user.type(phone, '13900010003')
    await user.click(screen.getByText('提交入驻申请'))
    await screen.findByText('该手机号已绑定其他账号，请换一个')
    expect(phone.value).toBe('13900010003')
  })

  it('asks for a number that nobody has', async () => {
    const { user, network } = await openClient(PATH)
    await user.click(await screen.findByText('入驻进度'))
    await user.type(await screen.findByPlaceholderText('如：SQ20261005001'), 'SQ20990101001{Enter}')
    await screen.findByText('单号不存在，请检查后重试')
    expect(network.calls.some((call) => call.includes('my-application'))).toBe(false)
  })
})

describe('a visitor who has signed in', () => {
  const open = (fields: Partial<Merchant>) =>
    openClient(PATH, {
      as: 'tourist01',
      prepare: ({ service }) => void applicationOf(service, { applicantId: 9, ...fields }),
    })

  it('mends a returned application, and types only the phone again', async () => {
    const { user } = await open({ status: 3, auditRemark: '请补门店照片' })
    await user.click(await screen.findByText('入驻进度'))
    await screen.findByText('平台意见：请补门店照片')
    await user.click(screen.getByText('按意见修改并重新提交'))
    expect(screen.getByLabelText<HTMLInputElement>(/^商家名称/).value).toBe('老船匠绳结坊')
    expect(screen.getByLabelText<HTMLInputElement>(/^联系电话/).value).toBe('')
  })

  it('gets to the login page of the workbench, which would send back who is signed in', async () => {
    const { user, router, auth } = await open({ status: 1, userId: 77, merchantAccount: 'm13900020041' })
    await user.click(await screen.findByText('入驻进度'))
    await screen.findByText('m13900020041')
    await user.click(screen.getByText('去商家工作台登录'))
    await user.click(await screen.findByText('退出并登录'))
    await waitFor(() => expect(router.currentRoute.value.path).toBe('/login/ec-merchant'))
    expect(auth.isLogin).toBe(false)
    expect(router.currentRoute.value.query.redirect).toBe('/ec/merchant/dashboard')
  })

  it('goes straight to the workbench with the account that took over the shop', async () => {
    const { user, router, service } = await openClient(PATH, { as: 'tourist01' })
    const tourist = users(service.world.platform).where(({ username }) => username === 'tourist01')[0]!
    tourist.roleCode = 'MERCHANT'
    applicationOf(service, { status: 1, userId: tourist.userId, merchantAccount: 'tourist01' })
    await user.click(await screen.findByText('入驻进度'))
    await user.click(await screen.findByText('进入商家工作台'))
    await waitFor(() => expect(router.currentRoute.value.path).toBe('/ec/merchant/dashboard'))
  })

  it('has applied once though the answer got lost', async () => {
    const { user, network, service } = await openClient(PATH, { as: 'tourist01' })
    await fill(user)
    network.intercept('/api/v1/ec/merchant/apply', loseReply)
    await user.click(screen.getByText('提交入驻申请'))
    await screen.findByText('入驻申请已提交')
    const filed = merchants(service.world.tenant(1)).where(({ merchantName }) => merchantName === '林婶虾干')
    screen.getByText(filed[0]!.applyNo!)
    expect(filed).toHaveLength(1)
  })

  it('gives the receipt to who looks again, because the application could not be read either', async () => {
    const { user, network, service } = await openClient(PATH, { as: 'tourist01' })
    await fill(user)
    const reconnect = loseTrack(network, '/api/v1/ec/merchant/apply', '/api/v1/ec/merchant/my-application')
    await user.click(screen.getByText('提交入驻申请'))
    await user.click(await screen.findByText('知道了'))
    reconnect()
    await user.click(await screen.findByText('查询结果'))
    await screen.findByText('入驻申请已提交')
    const [filed] = merchants(service.world.tenant(1)).where(
      ({ merchantName }) => merchantName === '林婶虾干',
    )
    screen.getByText(filed!.applyNo!)
  })
})
