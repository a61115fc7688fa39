/*
 * Checks the way of a merchant from application through audit to an opened back office, using the
 * client's own API modules against the demo service. callAs signs a user in, and handing it the
 * service of an earlier call continues with the same data under another user. Guests are made by
 * clearing localStorage, so a test has to sign in again before it goes on as staff.
 */
import { describe, expect, it } from 'vitest'
import { callAs } from '#testing'
import { users } from '#demo/accounts/users'
import { authApi } from '@/core/api/accounts'
import { ecMerchantApi, ecMerchantOpsApi } from '@/core/api/ec/merchants'
import type { MerchantApplicationWrite } from '@/core/records/ec/merchants'

/**
 * No account has this number when a test starts, so an audit can create one for it.
 */
const PHONE = '13977001234'
/**
 * Belongs to an account that can't take over a shop, so an application with it is refused.
 */
const SELLER = '13900010003'
/** tourist01 */
const VISITOR = '13900010009'

const application: MerchantApplicationWrite = {
  categoryCode: 'LOCAL_PRODUCT',
  merchantName: '林婶虾干',
  contactName: '林婶',
  contactPhone: PHONE,
  featuredProducts: '虾干、虾皮',
  businessScope: '',
  openTime: '',
  address: '码头街 20 号',
  navAddress: '码头街 20 号',
  longitude: '',
  latitude: '',
  intro: '',
  applySource: 'H5',
}

/**
 * Clearing the storage signs out whoever was signed in, and the caller stays a guest afterwards.
 */
const applyAsGuest = (fields: Partial<MerchantApplicationWrite> = {}) => {
  localStorage.clear()
  return ecMerchantApi.apply({ ...application, ...fields })
}

/**
 * Needs a signed-in manager. The name may be a part of the full one, as the page route matches
 * with includes.
 */
const find = async (merchantName: string) =>
  (await ecMerchantApi.managePage({ merchantName, page: 1, size: 10 })).list

/**
 * Sends the application as a guest and returns with the manager signed in again on the same
 * service. The world is handed out so that tests can look at or change stored accounts directly.
 */
async function newApplication() {
  const service = await callAs('manager')
  const { applyNo } = await applyAsGuest()
  await callAs('manager', service)
  return { applyNo, world: service.world, merchant: (await find(application.merchantName))[0]! }
}

describe('an application', () => {
  it('shows its contact data to the applicant, but not to those who only have its number', async () => {
    await callAs('tourist01')
    const { applyNo } = await ecMerchantApi.apply(application)
    expect(await ecMerchantApi.myApplication()).toMatchObject({ applyNo, contactPhone: PHONE })

    // From here on the reader is a guest who knows nothing but the number.
    localStorage.clear()
    const publicState = await ecMerchantApi.applicationByNo(applyNo)
    expect(publicState).toMatchObject({ applied: 1, status: 0, statusDesc: '待审核', categoryDesc: '土特产' })
    expect(publicState).not.toHaveProperty('contactPhone')
    expect(await ecMerchantApi.myApplication()).toMatchObject({ applied: 0 })
  })

  it('keeps its number when it is sent again, and gets another one when a field differs', async () => {
    await callAs('manager')
    const first = await applyAsGuest()
    expect(await applyAsGuest()).toEqual(first)
    const other = await applyAsGuest({ address: '码头街 21 号' })
    // Only the address differs, so a single changed field is enough to make it another
    // application.
    expect(other.applyNo).not.toBe(first.applyNo)
    // One number can't be guessed from another.
    expect(BigInt(other.applyNo.slice(2)) - BigInt(first.applyNo.slice(2))).not.toBe(1n)
  })

  // Each row replaces one field of a valid application, so the refusal can only come from that
  // field. The number 12977001234 has eleven digits as well, which shows that more than the length
  // is checked, and the last path begins like a stored file but leaves that folder through the two
  // dots.
  it.each<[Partial<MerchantApplicationWrite>, string]>([
    [{ contactPhone: SELLER }, '该手机号已绑定其他账号，请换一个'],
    [{ contactPhone: '12977001234' }, '请填写正确的 11 位手机号'],
    [{ categoryCode: 'CASINO' }, '请选择经营业态'],
    [{ longitude: '东经' }, '请填写正确的经纬度'],
    [{ merchantName: '  ' }, '请填写商家名称'],
    [{ licenseUrl: 'https://evil.example/t.png' }, '图片地址无效，请重新上传'],
    [{ coverImage: '/api/v1/files/../auth/logout' }, '图片地址无效，请重新上传'],
  ])('with %j is refused and not stored', async (fields, reason) => {
    const service = await callAs('manager')
    await expect(applyAsGuest(fields)).rejects.toThrow(reason)
    // applyAsGuest has signed the manager out, and the list is open to staff only. The same
    // service is needed, since a new one wouldn't show what the refused request left behind.
    await callAs('manager', service)
    expect(await find('林婶')).toEqual([])
  })
})

it('refuses photos above 10 MB', async () => {
  await callAs('manager')
  localStorage.clear()
  // 10 × 1024 × 1024 + 1 = 10,485,761 bytes, a single byte over the limit.
  const photo = new File([new Uint8Array(10 * 1024 * 1024 + 1)], '店.png', { type: 'image/png' })
  await expect(ecMerchantApi.uploadApplyMaterial(photo)).rejects.toThrow('文件不能超过 10 MB')
})

describe('the audit', () => {
  it('creates an account whose password works, and can’t be repeated', async () => {
    const { merchant, ...service } = await newApplication()
    const issued = await ecMerchantApi.audit(merchant.merchantId, { result: 'PASS' })
    expect(issued).toMatchObject({ merchantAccount: `m${PHONE}`, initPassword: expect.any(String) })
    // The first decision moved the status away from WAITING, so even a different result is
    // refused.
    await expect(
      ecMerchantApi.audit(merchant.merchantId, { result: 'REJECT', remark: '迟了' }),
    ).rejects.toThrow('该申请已经审核过')
    await expect(ecMerchantApi.issueAccount(merchant.merchantId)).rejects.toThrow('该商家已分配账号')
    // The initial password is handed out once, in the answer to the audit, and must not turn up in
    // the merchant list.
    expect(JSON.stringify(await find('林婶'))).not.toContain(issued!.initPassword)

    const login = await authApi.login({ username: `m${PHONE}`, password: issued!.initPassword! })
    expect(login.user.roleCode).toBe('MERCHANT')
    // The phone number isn't verified, so it stays free for its owner's own account.
    expect(users(service.world.platform).where(({ phone }) => phone === PHONE)).toEqual([])
    // Approval alone doesn't let the merchant work: the hint for the next step changes only when
    // the back office is opened.
    const nextStep = async () => (await ecMerchantApi.applicationByNo(merchant.applyNo!))?.nextStep
    expect(await nextStep()).toMatch('平台授权后')
    await ecMerchantOpsApi.grant({ merchantId: merchant.merchantId, opsEnabled: 1 })
    expect(await nextStep()).toMatch('就可以打理店铺了')
  })

  it('gives the shop to the visitor who applied, whose password stays the same', async () => {
    const service = await callAs('tourist01')
    // Sent while signed in and with the visitor's own number, so the holder of the number and the
    // applicant are the same account. That is the one case in which issueAccount binds an existing
    // account.
    await ecMerchantApi.apply({ ...application, contactPhone: VISITOR })
    await callAs('manager', service)
    const { merchantId } = (await find(application.merchantName))[0]!
    const issued = await ecMerchantApi.audit(merchantId, { result: 'PASS' })
    expect(issued).toMatchObject({ merchantAccount: 'tourist01', tip: expect.any(String) })
    expect(issued).not.toHaveProperty('initPassword')
    await callAs('tourist01', service)
    expect(await authApi.me()).toMatchObject({ roleCode: 'MERCHANT' })
  })

  it('doesn’t change the account of a visitor whose phone number another applicant entered', async () => {
    const service = await callAs('manager')
    // A guest's application carries no applicant account, so the holder of the number doesn't
    // match and a separate account named m13900010009 is created.
    await applyAsGuest({ contactPhone: VISITOR })
    await callAs('manager', service)
    const { merchantId } = (await find(application.merchantName))[0]!
    const issued = await ecMerchantApi.audit(merchantId, { result: 'PASS' })
    expect(issued).toMatchObject({ merchantAccount: `m${VISITOR}`, initPassword: expect.any(String) })

    await callAs('tourist01', service)
    expect(await authApi.me()).toMatchObject({ roleCode: 'VISITOR' })
    expect(await ecMerchantApi.myApplication()).toMatchObject({ applied: 0 })
    // Would be refused if the new account had taken the visitor's phone number.
    await ecMerchantApi.apply({ ...application, merchantName: '自己的店', contactPhone: VISITOR })

    const login = await authApi.login({ username: `m${VISITOR}`, password: issued!.initPassword! })
    expect(login.user.roleCode).toBe('MERCHANT')
  })

  it('leaves the application open when the phone number has been taken since', async () => {
    const { merchant, world } = await newApplication()
    // Changes the stored account directly, because the number has to be taken after the
    // application was accepted and before the audit.
    users(world.platform).where(({ username }) => username === 'seller01')[0]!.phone = PHONE
    await expect(ecMerchantApi.audit(merchant.merchantId, { result: 'PASS' })).rejects.toThrow(
      '已绑定其他账号',
    )
    // issueAccount throws before audit writes the status, so the decision can be made later.
    expect((await find('林婶'))[0]).toMatchObject({ status: 0, accountIssued: 0 })
  })

  it('shows the applicant the reason for a refusal', async () => {
    const { applyNo, merchant } = await newApplication()
    await expect(ecMerchantApi.audit(merchant.merchantId, { result: 'REJECT' })).rejects.toThrow(
      '请填写审核意见',
    )
    // Works after the failed attempt above because a refusal without a remark leaves the
    // application waiting. SUPPLEMENT is stored as status 3.
    await ecMerchantApi.audit(merchant.merchantId, { result: 'SUPPLEMENT', remark: '请补门店照片' })
    expect(await ecMerchantApi.applicationByNo(applyNo)).toMatchObject({
      status: 3,
      auditRemark: '请补门店照片',
    })
  })
})

it('keeps the panels and rights of a merchant while its back office is closed', async () => {
  await callAs('manager')
  const grants = async () => (await ecMerchantOpsApi.adminList({ page: 1, size: 20 })).list
  const before = (await grants())[0]!
  await ecMerchantOpsApi.grant({ merchantId: before.id, opsEnabled: 0 })
  // Only the flag was sent, so everything else has to be equal, the opening time included.
  expect((await grants())[0]).toEqual({ ...before, opsEnabled: 0 })
  await ecMerchantOpsApi.grant({ merchantId: before.id, opsEnabled: 1 })
  // Compares chosen fields rather than the whole row, since reopening sets a new opening time.
  expect((await grants())[0]).toMatchObject({ panels: before.panels, priceControl: 'MERCHANT' })
})

it('lets a merchant reply only to reviews of its own shop', async () => {
  const service = await callAs('manager')
  const commentOf = async (merchantId: number) =>
    (await ecMerchantApi.comments(merchantId, { bizType: 'MERCHANT', page: 1, size: 10 })).list[0]!
  // Shop 1 belongs to merchant01, shop 3 to someone else.
  const own = await commentOf(1)
  const foreign = await commentOf(3)
  await callAs('merchant01', service)
  await ecMerchantOpsApi.replyComment(own.id, '欢迎再来')
  // A review of another shop is reported as not existing, not as forbidden.
  await expect(ecMerchantOpsApi.replyComment(foreign.id, '欢迎再来')).rejects.toThrow('评价不存在')
  await callAs('manager', service)
  expect(await commentOf(1)).toMatchObject({ replyName: '阿婆海味铺', replyContent: '欢迎再来' })
})
