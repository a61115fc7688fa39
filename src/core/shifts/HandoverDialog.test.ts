/*
 * Takes a cash shift through the client's screens, from opening to handover, where the reply to
 * the handover gets lost.
 */
import { expect, it } from 'vitest'
import { openClient, screen, waitFor } from '#testing'
import { shiftApi } from '@/core/api/shifts'

it('a handover without a response is done, and not repeated for a new shift that is already open', async () => {
  const { network, user } = await openClient('/admin/ticket/shift', { as: 'manager' })
  await user.click(await screen.findByText('立即开班'))
  await user.click(await screen.findByText('确认开班'))
  await user.click(await screen.findByText('交班扎账'))
  await screen.findByText('确认交班')
  network.intercept('/api/v1/shift/close', async (forward) => {
    // The service closes the shift, and a new one is opened before the error. An open shift
    // afterwards therefore doesn't prove that the handover failed.
    await forward()
    await shiftApi.open({ cashCent: 0 })
    throw new TypeError('lost on the way back')
  })
  await user.click(screen.getByText('确认交班'))
  await waitFor(() => expect(screen.queryByText('确认交班')).toBeNull())
  expect(await shiftApi.current()).toMatchObject({ onDuty: true })
})
