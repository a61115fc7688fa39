/*
 * Holds back the answer to a publishing request until the user has moved to another page, then
 * checks that the late success still shows its message but causes no navigation.
 */
import { expect, it } from 'vitest'
import { openClient, screen, waitFor } from '#testing'

it.each([
  ['/ec/h5/buddy-publish', '/api/v1/ec/buddy/publish', '发布招募', /有人报名或留言都会显示/],
  ['/ec/h5/drive/buddy-publish', '/api/v1/ec/drive/buddy/publish', '发布', /已显示在自驾搭子中/],
])(
  'publishing on %s opens no page after the user has left the form',
  async (path, call, button, successMessage) => {
    const { user, router, network } = await openClient(path, { as: 'tourist01' })
    await user.type(await screen.findByLabelText(/^标题/), '退潮后拾贝')
    await user.type(screen.getByLabelText(/^目的地/), '海豹湾')
    let respond: (() => void) | undefined
    network.intercept(call, async (pass) => {
      await new Promise<void>((resolve) => (respond = resolve))
      return pass()
    })
    await user.click(screen.getByText(button))
    // `respond` is set once the request has reached the interceptor; leaving earlier could miss
    // the case.
    await waitFor(() => expect(respond).toBeDefined())
    const opened: string[] = []
    router.beforeEach((to) => {
      opened.push(to.path)
    })
    await router.push('/ec/h5/suggestion')
    respond!()
    await screen.findByText(successMessage)
    // One more timer turn lets a navigation that follows the message reach the guard.
    await new Promise((resolve) => setTimeout(resolve))
    expect(opened).toEqual(['/ec/h5/suggestion'])
  },
)
