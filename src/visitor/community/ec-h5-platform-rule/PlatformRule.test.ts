/*
 * Checks on the rules page which rule is expanded as the visitor clicks rules and categories, and
 * how the page recovers from a failed load.
 */
import { expect, it } from 'vitest'
import { openClient, screen } from '#testing'

const PATH = '/ec/h5/platform-rule'

/**
 * Reads the document anew on each call, so a rule hidden by the category is missing here even
 * while the page remembers it as open.
 */
const openRules = () =>
  [...document.querySelectorAll('.rule [aria-expanded=true] b')].map(({ textContent }) => textContent)

it('the rules page opens one rule at a time, and remembers it while another category is shown', async () => {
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

it('the rules page offers "重新加载" after a failed load instead of showing an empty list', async () => {
  // Replaced during prepare by the function that restores the connection, so it is useful only
  // after openClient.
  let reconnect = () => {}
  const { user } = await openClient(PATH, {
    prepare: ({ network }) => {
      reconnect = network.disconnect('/api/v1/ec/platform/rule/list')
    },
  })
  const reloadButton = await screen.findByText('重新加载')
  expect(screen.queryByText('暂无运营规则')).toBeNull()
  reconnect()
  await user.click(reloadButton)
  await screen.findByText('门票购买与实名规则')
})
