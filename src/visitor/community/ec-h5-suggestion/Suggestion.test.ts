/*
 * Drives the suggestion page as a guest and as a signed-in visitor, and compares what it shows
 * with the records in the demo service. The main concern is that no input gets lost and nothing is
 * sent twice, even if a reply is lost or the session ends.
 */
import { expect, it } from 'vitest'
import { loseReply, openClient, screen, signInTo, waitFor } from '#testing'
import { suggestions } from '#demo/ec/visitors/suggestionBook'

const PATH = '/ec/h5/suggestion'

it('the suggestion page asks a guest to sign in, and loads nothing', async () => {
  const { network } = await openClient(PATH)
  await screen.findByText('登录后提交投诉与建议')
  expect(network.calls.filter((call) => call.includes('suggestion'))).toEqual([])
})

it('the suggestion page sends a complaint once when the response is lost', async () => {
  const { user, service, network } = await openClient(PATH, { as: 'tourist01' })
  // Looks for the trimmed title, so it finds the record only if the spaces typed around it were
  // removed.
  const sent = () => suggestions(service.world.tenant(1)).where(({ title }) => title === '摆渡车不等人')
  await user.click(await screen.findByText('我要反馈'))
  await user.click(screen.getByText('投诉', { selector: 'label *' }))
  await user.type(screen.getByPlaceholderText(/^请输入标题/), ' 摆渡车不等人 ')
  // The content is still empty, so this attempt must stop at the form's own check.
  await user.click(screen.getByText('提交'))
  await screen.findByText('请输入内容')
  await user.type(screen.getByPlaceholderText(/^请详细描述/), '<b>末班车</b>提前十分钟开走')
  await user.type(screen.getByLabelText('联系方式'), '13900010009')

  network.intercept('/api/v1/ec/member/suggestion', (pass) => {
    // The interception covers the whole path, so the latest recorded call tells whether this is
    // the POST. Only its reply is lost; other requests pass.
    const isSending = network.calls.at(-1) === 'POST /api/v1/ec/member/suggestion'
    return isSending ? loseReply(pass) : pass()
  })
  await user.click(screen.getByText('提交'))
  await screen.findByText('提交成功，感谢您的反馈')
  // Found only if the tags appear as literal text; rendered as an element, they would split the
  // sentence.
  await screen.findByText('<b>末班车</b>提前十分钟开走')
  expect(sent()).toHaveLength(1)
  expect(sent()[0]).toMatchObject({ type: 'COMPLAINT', contact: '13900010009', userId: 9 })
  expect(screen.queryByPlaceholderText(/^请输入标题/)).toBeNull()
})

it('the suggestion page restores the form after it was closed, and after the session has expired', async () => {
  const { user, router, auth, service, network } = await openClient(PATH, { as: 'tourist01' })
  const title = () => screen.findByPlaceholderText<HTMLInputElement>(/^请输入标题/)
  await user.click(await screen.findByText('我要反馈'))
  await user.type(await title(), '加几把长椅')
  await user.type(screen.getByPlaceholderText(/^请详细描述/), '海边步道走久了想歇一歇')
  await user.click(screen.getByText('取消'))
  await user.click(screen.getByText('我要反馈'))
  expect((await title()).value).toBe('加几把长椅')

  const ended = async () => Response.json({ code: 2001, message: '登录已过期' })
  // The token refresh fails as well, because otherwise the session could be renewed without a
  // visit to the login page.
  const outages = ['/api/v1/ec/member/suggestion', '/api/v1/auth/refresh'].map((path) =>
    network.intercept(path, ended),
  )
  await user.click(screen.getByText('提交'))
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/login/h5'))
  // Waits until the old form is gone, so that the title read later belongs to the reopened page.
  await waitFor(() => expect(screen.queryByText('提交')).toBeNull())
  outages.forEach((undo) => undo())
  auth.persist(await signInTo(service, 'tourist01'))
  await router.replace(String(router.currentRoute.value.query.redirect))
  // Nothing has clicked "我要反馈" since the return, so the form must be open again by itself.
  expect((await title()).value).toBe('加几把长椅')
  await user.click(screen.getByText('提交'))
  await screen.findByText('提交成功，感谢您的反馈')
})
