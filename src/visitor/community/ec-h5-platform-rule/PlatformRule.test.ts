import { expect, it } from 'vitest'
import { openClient, screen } from '#testing'

const PATH = '/ec/h5/platform-rule'

const openRules = () =>
  [...document.querySelectorAll('.rule [aria-expanded=true] b')].map(({ textContent }) => textContent)

it('opens one rule at a time, and keeps it while another category is looked at', async () => {
  const { user } = await openClient(PATH)
  await screen.findByText('门票购买与实名规则')
  expect(openRules()).toEqual(['门票购买与实名规则'])
  await user.click(screen.getByText('退票与改期规则'))
  expect(openRules()).toEqual(['退票与改期规则'])

  await user.click(screen.getByText('入园须知 1'))
  expect(screen.queryByText('退票与改期规则')).toBeNull()
  expect(openRules()).toEqual([])
  await user.click(screen.getByText('全部'))
  expect(openRules()).toEqual(['退票与改期规则'])
  await user.click(screen.getByText('退票与改期规则'))
  expect(openRules()).toEqual([])
})

it('does not mistake a lost line for a platform without rules', async () => {
  let reconnect = () => {}
  const { user } = await openClient(PATH, {
    prepare: ({ network }) => void (reconnect = network.disconnect('/api/v1/ec/platform/rule/list')),
  })
  const again = await screen.findByText('重新加载')
  expect(screen.queryByText('暂无运营规则')).toBeNull()
  reconnect()
  await user.click(again)
  await screen.findByText('门票购买与实名规则')
})
