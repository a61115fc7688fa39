/*
 * Drives the module page as a manager: rows are moved, the order is saved, and a module with an
 * external link is added. The order is read back from the third table column and, after a route
 * change in the same client, from the visitors' home page. The table of cases at the end needs no
 * page and calls dropOldTarget on a form directly.
 */
import { expect, it } from 'vitest'
import { openClient, screen, waitFor, within } from '#testing'
import { dropOldTarget, formOf } from './moduleForm'

const PATH = '/ec/admin/module'

/**
 * Waits for the table, so it can be the first step after openClient.
 */
const rowOf = async (name: string) => within((await screen.findByText(name)).closest('tr')!)
const names = () =>
  [...document.querySelectorAll('.el-table__body tr td:nth-child(3)')].map((cell) => cell.textContent.trim())
const saveOrder = () => screen.getByRole<HTMLButtonElement>('button', { name: '保存排序' })

it('the modules page shows visitors the modules in the saved order', async () => {
  const { user, router, network } = await openClient(PATH, { as: 'manager' })
  await user.click((await rowOf('演出预约')).getByRole('button', { name: '上移' }))
  // The click leaves the focus on the button, so Enter moves the row up a second time: 演出预约 goes
  // from third to second to first. This works only while the focus follows the moved row.
  await user.keyboard('{Enter}')
  expect(names().slice(0, 3)).toEqual(['演出预约', '门票预约', '导游预约'])
  // Moving rows changes the table alone; no sort request goes out before 保存排序 is clicked.
  expect(network.calls.filter((call) => call.endsWith('/sort'))).toEqual([])

  await user.click(saveOrder())
  await screen.findByText('排序已保存')
  expect(saveOrder().disabled).toBe(true)
  await router.push('/ec/h5/home')
  const cells = () =>
    [...document.querySelectorAll('.visitor .module')].map((cell) => cell.textContent.trim())
  await waitFor(() => expect(cells().slice(0, 3)).toEqual(['演出预约', '门票预约', '导游预约']))
})

it('the modules page keeps the new order after a failed save, until the list is reloaded', async () => {
  const { user, network } = await openClient(PATH, { as: 'manager' })
  await user.click((await rowOf('门票预约')).getByRole('button', { name: '下移' }))
  network.disconnect('/api/v1/ec/module/sort')
  await user.click(saveOrder())
  await screen.findByText(/无法连接到服务/)
  // A failed save doesn't undo the moves, and the button stays enabled, so the same order can be
  // sent again.
  expect(names()[0]).toBe('导游预约')
  expect(saveOrder().disabled).toBe(false)

  await user.click(screen.getByRole('button', { name: '刷新' }))
  // Reloading replaces the unsaved order with the stored one, which leaves nothing to save.
  await waitFor(() => expect(names()[0]).toBe('门票预约'))
  expect(saveOrder().disabled).toBe(true)
})

it('the modules page accepts only http and https links as the target of a new module', async () => {
  const { user } = await openClient(PATH, { as: 'manager' })
  await user.click(await screen.findByText('新增模块'))
  const dialog = within(await screen.findByRole('dialog', { name: '新增模块' }))
  await user.type(dialog.getByLabelText('模块名称'), '潮汐表')
  await user.type(dialog.getByLabelText('模块编码'), 'tides')
  await user.click(dialog.getByLabelText('跳转方式'))
  await user.click(await screen.findByRole('option', { name: '外链' }))
  await user.type(dialog.getByLabelText('外链地址'), 'javascript:alert(1)')
  await user.click(dialog.getByText('保存'))
  await screen.findByText('外链地址应以 http:// 或 https:// 开头')

  // The refused dialog stays open with its other fields filled, so correcting the link is enough.
  await user.clear(dialog.getByLabelText('外链地址'))
  await user.type(dialog.getByLabelText('外链地址'), 'https://tides.example/today')
  await user.click(dialog.getByText('保存'))
  const row = await rowOf('潮汐表')
  row.getByText('https://tides.example/today')
  expect(names().at(-1)).toBe('潮汐表')
})

it.each([
  ['CATEGORY', { categoryCode: 'FOOD', jumpTarget: '' }],
  ['PAGE', { categoryCode: '', jumpTarget: '/ec/h5/hanfu' }],
  ['NONE', { categoryCode: '', jumpTarget: '' }],
] as const)('a module keeps only the target of its new jump type %s: %j', (jumpType, target) => {
  // Both targets start out filled, so the result shows which one was cleared. For PAGE,
  // categoryCode goes from FOOD to empty while jumpTarget keeps /ec/h5/hanfu.
  const form = formOf({ jumpType, categoryCode: 'FOOD', jumpTarget: '/ec/h5/hanfu' })
  dropOldTarget(form)
  expect(form).toMatchObject(target)
})
