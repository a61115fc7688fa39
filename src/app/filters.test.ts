/*
 * Opens each listed page, picks another option in each select of its filters, and expects a call
 * that was not made before. Choices add up: the second select is changed while the first keeps its
 * new value.
 */
import { expect, it } from 'vitest'
import { openClient, waitFor, within } from '#testing'

// If a choice sent no new request, the old rows would look like the result of the new filter.
it.each([
  ['/admin/agency'],
  ['/admin/device'],
  ['/admin/order/list'],
  ['/admin/order/refund'],
  ['/admin/ota'],
  ['/admin/repair-order'],
  ['/admin/team-review'],
  ['/admin/ticket/type'],
  ['/admin/users'],
  ['/agency/team', 'agency01'],
  ['/cloud/billing', 'admin'],
  ['/cloud/ec/billing', 'admin'],
  ['/cloud/role', 'admin'],
  ['/cloud/tenant', 'admin'],
  ['/ec/admin/ai'],
  ['/ec/admin/annual-pass'],
  ['/ec/admin/appointment/record'],
  ['/ec/admin/buddy'],
  ['/ec/admin/distribution'],
  ['/ec/admin/facility'],
  ['/ec/admin/guide/poi'],
  ['/ec/admin/hanfu'],
  ['/ec/admin/member-account'],
  ['/ec/admin/merchant/list'],
  ['/ec/admin/merchant/ops'],
  ['/ec/admin/merchant/settlement'],
  ['/ec/admin/order/list'],
  ['/ec/admin/order/verify'],
  ['/ec/admin/platform'],
  ['/ec/admin/product/list'],
  ['/ec/admin/product/section'],
  ['/ec/admin/skin'],
  ['/ec/admin/suggestion'],
  ['/ec/admin/tour-guide'],
  ['/ec/admin/welcome'],
  ['/ec/merchant/order', 'merchant01'],
])(
  'the list on %s is requested again with each filter that the user chooses',
  async (path, as = 'manager') => {
    const { user, network } = await openClient(path, { as })
    const selects = () => document.querySelectorAll('.filters .el-select input')
    await waitFor(() => expect(selects()).not.toHaveLength(0))
    // The requests of the first load must be over, or a late one would count as the effect of a
    // choice.
    await network.answered()
    for (const select of selects()) {
      // Calls are compared by value, so the same request sent once more is not enough: the choice
      // must show up in it.
      const earlierCalls = new Set(network.calls)
      await user.click(select)
      const options = document.getElementById(select.getAttribute('aria-controls')!)!
      // The select names its list of options by `aria-controls`. An option that is selected
      // already would change nothing, so another one is taken.
      await user.click(await waitFor(() => within(options).getAllByRole('option', { selected: false })[0]!))
      // Some lists wait for this button, others send the request right after the choice.
      const search = within(select.closest<HTMLElement>('.filters')!).queryByText('查询')
      if (search) await user.click(search)
      await waitFor(() => expect(network.calls.filter((call) => !earlierCalls.has(call))).not.toEqual([]))
    }
  },
)
