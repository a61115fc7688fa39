/*
 * Drives the facilities page as a manager against the demo service, then checks the stored record
 * of car park 1002 and, for the spaces, what visitors receive. Both page tests open their own
 * client and change the book of tenant 1 through the dialogs or directly, to imitate a colleague.
 * The table at the end checks the limit of `isNearlyFull` without a page.
 */
import { expect, test } from 'vitest'
import { openClient, screen, waitFor, within } from '#testing'
import { ecFacilityApi } from '@/core/api/ec/facilities'
import { facilities } from '#demo/ec/facilities/facilityBook'
import { isNearlyFull } from './facilities'

const PATH = '/ec/admin/facility'

/**
 * Waits for the list to load and narrows queries to one row, because the same button texts occur
 * in several rows.
 */
const rowOf = async (name: string) => within((await screen.findByText(name)).closest('tr')!)

test('the facilities page updates the spaces of a car park without changing its fee, and shows them to visitors', async () => {
  const { user, service } = await openClient(PATH, { as: 'manager' })
  expect((await rowOf('东大门卫生间')).queryByText('车位')).toBeNull()
  // A colleague has reduced the total since the list was loaded.
  facilities(service.world.tenant(1)).get(1002).totalSpots = 150
  await user.click((await rowOf('西停车场')).getByText('车位'))
  const free = await screen.findByLabelText('剩余车位')
  // 150 instead of the listed 180 shows that the dialog fetches the record again. Typing must wait
  // for it, or the arriving values could replace the input.
  await waitFor(() => expect(screen.getByLabelText('总车位')).toHaveProperty('value', '150'))
  await user.clear(free)
  await user.type(free, '20')
  // The number changes while the dialog is open; the typed one is saved.
  facilities(service.world.tenant(1)).get(1002).availableSpots = 31
  await user.click(screen.getByText('保存'))
  await screen.findByText('车位已更新')
  expect(facilities(service.world.tenant(1)).get(1002)).toMatchObject({ availableSpots: 20, priceYuan: 5 })
  // 20 of 150 spaces are about 13 % free.
  const [carPark] = (await ecFacilityApi.list('PARKING')).filter(({ facilityId }) => facilityId === 1002)
  expect(carPark).toMatchObject({ parkingLeft: 20, parkingTotal: 150, queueStatus: '拥挤' })
})

test('the facilities page keeps the parking fields when a car park changes its type', async () => {
  const { user, service } = await openClient(PATH, { as: 'manager' })
  await user.click((await rowOf('西停车场')).getByText('编辑'))
  await screen.findByLabelText('停车费(元)')
  await user.click(screen.getByLabelText('设施类型', { selector: '.el-dialog input' }))
  await user.click(
    (await screen.findAllByText('休息区', { selector: '.el-select-dropdown__item span' })).at(-1)!,
  )
  expect(screen.queryByLabelText('停车费(元)')).toBeNull()
  await user.click(screen.getByText('保存'))
  await screen.findByText('设施已更新')
  // The price field was hidden when saving, yet its value and the total are still sent along.
  expect(facilities(service.world.tenant(1)).get(1002)).toMatchObject({
    facilityType: 'rest',
    totalSpots: 180,
    priceYuan: 5,
    openTime: '06:00-20:00',
  })
})

// 19 of 100 is below a fifth and 20 is exactly a fifth, so the limit itself doesn't count. No
// spaces at all or an unknown number of free ones is never nearly full.
test.each([
  [100, 19, true],
  [100, 20, false],
  [100, 0, true],
  [0, 0, false],
  [100, null, false],
])('isNearlyFull with %s spaces and %s free ones is %s', (totalSpots, availableSpots, expected) => {
  expect(isNearlyFull({ id: 1, name: '', facilityType: 'parking', totalSpots, availableSpots })).toBe(
    expected,
  )
})
