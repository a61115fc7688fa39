/*
 * Follows a new customer from the contract to its first sale, using the client APIs against the
 * demo service. The tests sign in as the platform's admin and open a park with openPark, which
 * returns its row in the onboarding list. Those about the super-administrator then switch to the
 * new account with signIn, which replaces the stored token, so the calls after it run as that
 * user. The order of calls therefore decides who is acting.
 */
import { describe, expect, it } from 'vitest'
import { callAs } from '#testing'
import { authApi } from '@/core/api/accounts'
import { cloudCenterApi } from '@/core/api/cloud'
import { ecProductApi } from '@/core/api/ec/products'
import { orderApi } from '@/core/api/orders'
import { scenicProfileApi } from '@/core/api/scenic'
import { shiftApi } from '@/core/api/shifts'
import { userManageApi } from '@/core/api/staff'
import { stockApi } from '@/core/api/stock'
import { tenantApi } from '@/core/api/tenants'
import { ticketTypeApi } from '@/core/api/tickets'
import { formatDate } from '@/core/lib/dates'
import { storageKeys } from '@/core/lib/storage'
import type { ScenicProfileWrite } from '@/core/records/scenic'
import type { AdminAssignResult, OnboardRequest } from '@/core/records/tenants'
import type { TicketTypeWrite } from '@/core/records/tickets'

/**
 * The valid contract that the tests vary. The fee has one decimal on purpose, to show that it
 * comes back as 68000.50.
 */
const request: OnboardRequest = {
  province: '浙江',
  city: '温州市',
  name: '澜汀湿地公园',
  scenicType: '湿地',
  serviceItems: ['票务系统'],
  contractStart: '2027-01-01',
  contractEnd: '2027-12-31',
  feeYuan: '68000.5',
  payMethod: 'offline',
  contactName: '陈主任',
  contactPhone: '13905770021',
  remark: '',
}

const lake: ScenicProfileWrite = {
  name: '澜汀湖区',
  province: null,
  city: null,
  address: null,
  longitude: null,
  latitude: null,
  category: null,
  qualityLevel: null,
  manageLevel: null,
  openTime: null,
  contactPhone: null,
  multiEntryFlag: 0,
  kioskCount: 0,
  handheldCount: 0,
  status: 1,
}
/**
 * The scenic area is missing because its id is known only after lake was saved. Stock is kept by
 * day, so the type needs stock for a date before it can be sold.
 */
const adult: Omit<TicketTypeWrite, 'scenicId'> = {
  name: '成人票',
  category: 'adult',
  spotIds: '[]',
  gateIds: '[]',
  priceCent: 8000,
  validityType: 'SINGLE',
  validityDays: null,
  validityBase: 'BOOK',
  modeOverride: null,
  stockMode: 'DAILY',
  sortNo: 0,
  status: 1,
  needRealname: 0,
  needFace: 0,
  cardKind: null,
  maxMembers: 1,
  channelLimitJson: null,
}

/**
 * The service is asked for the row again by name, so a test that opens two parks has to give the
 * second another name.
 */
const openPark = async (fields: Partial<OnboardRequest> = {}) => {
  await cloudCenterApi.onboard({ ...request, ...fields })
  return (await cloudCenterApi.onboardList(fields.name ?? request.name))[0]!
}

describe('a new customer', () => {
  it('gets codes and database names from its region and name, and keeps them when it is renamed', async () => {
    await callAs('admin')
    const park = await openPark()
    // The initials of 澜汀湿地 appear in the tenant code, and those of the full name, LTSDGY, in the
    // database name. The digits at the end of that name are only matched by pattern.
    expect(park).toMatchObject({
      regionText: '浙江温州市',
      scenicIdNo: expect.stringMatching(/^3303\d{4}$/),
      tenantCode: 'ZJLTSD001',
      mainDbName: expect.stringMatching(/^LTSDGY_MAIN_\d{8}$/),
      scenicTypeDesc: '湿地',
      feeYuan: '68000.50',
    })

    // Leaves the phone number out, to show that an update without it keeps the stored one. The fee
    // of 0 checks that zero is taken as a value and not as a missing fee.
    const { contactPhone: _, ...sent } = request
    await cloudCenterApi.updateOnboard(park.tenantId, { ...sent, name: '云栖湿地公园', feeYuan: 0 })
    const renamed = (await cloudCenterApi.onboardList('云栖'))[0]!
    expect(renamed).toMatchObject({ contactPhone: '13905770021', feeYuan: '0.00' })
    expect([renamed.scenicIdNo, renamed.mainDbName]).toEqual([park.scenicIdNo, park.mainDbName])
  })

  it('is billed the fee of its contract, and the difference after a correction', async () => {
    await callAs('admin')
    const { tenantId } = await openPark()
    // Pairs of amount and status, where 0 is a bill still open and 1 a paid one.
    const fees = async () =>
      (await tenantApi.settleStatement({ tenantId }))?.items?.map(({ amountYuan, status }) => [
        amountYuan,
        status,
      ])
    expect(await fees()).toEqual([['68000.50', 0]])
    // The bill is still open, so the correction replaces its amount instead of adding a second
    // bill.
    await cloudCenterApi.updateOnboard(tenantId, { ...request, feeYuan: 66_000 })
    expect(await fees()).toEqual([['66000.00', 0]])
    // 6,600,000 cents are the 66,000 yuan of the open bill, which this pays.
    await tenantApi.recharge(tenantId, { amountCent: 6_600_000, payChannel: 'offline' })
    // A fee below what was already paid neither changes the paid bill nor adds another.
    await cloudCenterApi.updateOnboard(tenantId, { ...request, feeYuan: 50_000 })
    expect(await fees()).toEqual([['66000.00', 1]])
    // The difference counts from the 66,000 that were paid, not from the 50,000 of the last
    // correction: 70,000 − 66,000 = 4,000.
    await cloudCenterApi.updateOnboard(tenantId, { ...request, feeYuan: 70_000 })
    expect(await fees()).toEqual([
      ['4000.00', 0],
      ['66000.00', 1],
    ])
  })

  it('is billed only the difference when the fee of a contract is raised that was paid before the start', async () => {
    await callAs('admin')
    const [old] = await cloudCenterApi.onboardList('临澜古城')
    // The park's own values override those of the sample request, so the fee is the change that
    // matters: 97,000.50 − 96,000 = 1,000.50.
    const { contactPhone: _, ...sent } = { ...request, ...old, feeYuan: 97_000.5 }
    await cloudCenterApi.updateOnboard(old!.tenantId, sent)
    expect((await tenantApi.settleStatement({ tenantId: old!.tenantId }))?.items).toMatchObject([
      { amountYuan: '1000.50', status: 0 },
      { amountYuan: '96000.00', status: 1 },
    ])
  })

  it('gets the modules of its services without a further bill, and they can be stopped', async () => {
    await callAs('admin')
    // Two services but one module, because the training on site doesn't bring one.
    const { tenantId, moduleCount } = await openPark({ serviceItems: ['票务系统', '现场安装培训'] })
    expect(moduleCount).toBe(1)
    await cloudCenterApi.updateOnboard(tenantId, { ...request, serviceItems: ['票务系统', '电商平台'] })
    expect((await tenantApi.tenants()).find((tenant) => tenant.tenantId === tenantId)).toMatchObject({
      moduleNames: ['智慧票务', '电商平台'],
      ecEnabled: true,
    })
    // The second module came with the contract, whose fee is unchanged, so the first bill remains
    // the only one.
    expect((await tenantApi.settleStatement({ tenantId }))?.items).toHaveLength(1)
    const stopped = await tenantApi.suspendTenant(tenantId, { scope: 'ALL', reason: '欠费' })
    expect(stopped?.lockedModuleCount).toBe(2)
  })

  it('keeps the end of a renewed term when the contract is corrected', async () => {
    await callAs('admin')
    const { tenantId } = await openPark()
    // The end of the term is shown in the contract list and in the tenant list, and both must
    // agree after each step.
    const ends = async () => [
      (await cloudCenterApi.onboardList(request.name))[0]!.contractEnd,
      (await tenantApi.tenants()).find((tenant) => tenant.tenantId === tenantId)!.expireDate,
    ]
    // Renews the term without a payment, so only the end date moves.
    await tenantApi.recharge(tenantId, { amountCent: 0, payChannel: 'wx', newExpireDate: '2028-12-31' })
    expect(await ends()).toEqual(['2028-12-31', '2028-12-31'])
    await cloudCenterApi.updateOnboard(tenantId, { ...request, contractEnd: '2028-12-31', feeYuan: 66_000 })
    expect(await ends()).toEqual(['2028-12-31', '2028-12-31'])
    // The bill takes the corrected fee but keeps the period of the original contract, which ends
    // in 2027, although the term now runs to the end of 2028.
    expect((await tenantApi.settleStatement({ tenantId }))?.items).toMatchObject([
      { amountYuan: '66000.00', periodEnd: request.contractEnd },
    ])
    // An end date that was changed on purpose does apply, even when it shortens the renewed term.
    await cloudCenterApi.updateOnboard(tenantId, { ...request, contractEnd: '2028-06-30' })
    expect(await ends()).toEqual(['2028-06-30', '2028-06-30'])
  })

  // Each case is close to a valid value: a third decimal, a number that JavaScript would parse as
  // 68000, a phone number with a wrong second digit, and a day that Date could roll over into
  // March.
  it.each<[Partial<OnboardRequest>, string]>([
    [{ feeYuan: '68000.505' }, '费用只能是数字，最多两位小数'],
    [{ feeYuan: '6.8e4' }, '费用只能是数字，最多两位小数'],
    [{ contactPhone: '12905770021' }, '请输入 11 位有效手机号'],
    [{ contractEnd: '2027-02-30' }, '请选择合同截止日期'],
  ])('is refused with %j', async (fields, reason) => {
    await callAs('admin')
    await expect(cloudCenterApi.onboard({ ...request, ...fields })).rejects.toThrow(reason)
  })
})

describe('the super-administrator of a new customer', () => {
  // Only the stored token changes. The session used before isn't signed out, which the next test
  // relies on.
  const signIn = async ({ username = '', password = '' }: AdminAssignResult) => {
    const { token } = await authApi.login({ username, password })
    localStorage.setItem(storageKeys.access, token)
  }

  it('signs in to an empty park with the first password, until the account is reassigned', async () => {
    // Kept so that the admin can later return to the same service, where this park exists.
    const service = await callAs('admin')
    const park = await openPark()
    // Without a name of its own, the account gets the one suggested in the list.
    const first = (await cloudCenterApi.assignAdmin(park.tenantId))!
    expect(first.username).toBe(park.suggestAccount)

    await signIn(first)
    expect(await ticketTypeApi.page({ pageNo: 1, pageSize: 10 })).toMatchObject({ total: 0 })
    // The phone number of the contract's contact, for signing in by SMS and resetting the password.
    expect((await authApi.me()).phone).toBe(request.contactPhone)
    // Saved while it is still valid, to try it again after the account was reassigned.
    const session = localStorage.getItem(storageKeys.access)!

    await callAs('admin', service)
    const second = (await cloudCenterApi.assignAdmin(park.tenantId, { username: 'lanting.chen' }))!
    // Puts the old session back. Reassigning has to end it and also make the first password
    // useless, so both are tried.
    localStorage.setItem(storageKeys.access, session)
    await expect(ticketTypeApi.page({ pageNo: 1, pageSize: 10 })).rejects.toThrow()
    await expect(signIn(first)).rejects.toThrow('用户名或密码错误')
    await signIn(second)
    expect((await authApi.me()).phone).toBe('') // The number may belong to the previous user of the account.
  })

  it('has no phone number when another account already has that of the contact', async () => {
    await callAs('admin')
    await openPark()
    // Both parks have the contact phone of the sample request. The first account assigned gets the
    // number, so the second has to do without it.
    const { tenantId } = await openPark({ name: '云栖湿地公园' })
    const [first] = await cloudCenterApi.onboardList(request.name)
    await cloudCenterApi.assignAdmin(first!.tenantId)
    await signIn((await cloudCenterApi.assignAdmin(tenantId))!)
    expect((await authApi.me()).phone).toBe('')
  })

  it('can set up a park that sells tickets on the same day', async () => {
    await callAs('admin')
    const { tenantId } = await openPark()
    // From here on the new super-administrator acts, no longer the platform's admin. Each step
    // needs the one before: the ticket type needs the scenic area, and the stock needs the ticket
    // type.
    await signIn((await cloudCenterApi.assignAdmin(tenantId))!)
    const { scenicId } = await scenicProfileApi.save(lake)
    await ticketTypeApi.create({ ...adult, scenicId: scenicId! })
    const { ticketTypeId } = (await ticketTypeApi.page({ pageNo: 1, pageSize: 10 })).rows[0]!
    const date = formatDate(Date.now())
    await stockApi.config({ scenicId: scenicId!, ticketTypeId, date, slot: 'ALL', total: 100 })
    const seller = { username: 'lanting.seller', password: 'Welle60718' }
    await userManageApi.create({ ...seller, phone: '13712340001', roleCode: 'SELLER', status: 1 })

    // The seller takes over and opens a shift before selling, since the sale is checked in the
    // current shift at the end.
    await signIn(seller)
    await shiftApi.open()
    // The second argument of expect names the channel in the message if one of them fails.
    for (const channel of ['window', 'self_kiosk', 'self', 'handheld']) {
      expect(await ticketTypeApi.onSale({ scenicId, date, channel }), channel).toMatchObject([
        { name: '成人票', stockLeft: 100, sellable: true },
      ])
    }
    // The type has no channel limit of its own, yet it isn't offered on this outside channel.
    expect(await ticketTypeApi.onSale({ scenicId, date, channel: 'ota_meituan' })).toEqual([])
    const { orderNo } = await orderApi.create({
      ticketTypeId,
      qty: 2,
      certs: [],
      channel: 'window',
      bookDate: date,
    })
    // Two tickets at 8,000 cents are 16,000, so the cash is exact.
    await orderApi.pay({ orderNo, payMethod: 'cash', receivedCent: 16_000 })
    // The shift counts tickets, not orders: one order of two gives 2.
    expect(await shiftApi.current()).toMatchObject({ saleQty: 2 })
  })

  it('can add products to a shop with the categories of the platform', async () => {
    await callAs('admin')
    const { tenantId } = await openPark()
    await signIn((await cloudCenterApi.assignAdmin(tenantId))!)
    // Nobody has created a category in this park, so finding one shows that those of the platform
    // are available to it.
    const food = (await ecProductApi.categories()).find(({ categoryName }) => categoryName === '海味美食')
    const { categoryCode } = food!
    await ecProductApi.create({ productName: '莲子糖', categoryCode, price: 18, sortOrder: 0, status: 0 })
    const { list } = await ecProductApi.managePage({ page: 1, size: 10 })
    expect(list).toMatchObject([{ productName: '莲子糖', categoryName: '海味美食' }])
  })

  // A name that is taken, a name with a blank in it, and a password without a capital letter.
  it.each([
    [{ username: 'seller01' }, '「seller01」已被使用'],
    [{ username: '陈 主任' }, '3–32 位'],
    [{ password: 'kvr60718' }, '还缺少：大写字母'],
  ])('is refused with %j', async (typed, reason) => {
    await callAs('admin')
    const { tenantId } = await openPark()
    await expect(cloudCenterApi.assignAdmin(tenantId, typed)).rejects.toThrow(reason)
  })
})
