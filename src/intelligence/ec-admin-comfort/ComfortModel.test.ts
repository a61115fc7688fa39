/*
 * Tests the admin page of the comfort model, from collecting samples and training to the rating
 * that visitors see. The tests read the sample count and model version from the page before they
 * act, and compare them afterwards, so they don't depend on fixed demo figures. Further cases
 * cover lost responses, a failed refresh and a park without data.
 */
import { expect, it } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'

const PATH = '/ec/admin/comfort'
const samplesCall = (call: string) => call.includes('/comfort/admin/samples')
const sampleCount = () => Number(screen.getByText(/^共 \d+ 条/).textContent!.match(/\d+/)![0])

it('collects a sample, trains the model, and shows visitors the new rating', async () => {
  const { user, router } = await openClient(PATH, { as: 'manager' })
  await screen.findByText('各渠道预订量')
  const before = sampleCount()
  const version = Number(screen.getByText(/^v\d+ · 训练于/).textContent!.match(/\d+/)![0])

  await user.click(screen.getByText('采集样本'))
  await screen.findByText(/^样本已采集，舒适度 \d/)
  await waitFor(() => expect(sampleCount()).toBeGreaterThan(before))
  await user.click(screen.getByText('立即训练'))
  await screen.findByText(/^训练完成，已迭代到 v/)
  // The space after the version keeps v1 from also matching v12.
  await waitFor(() => expect(screen.getByText(/^v\d+ · 训练于/).textContent).not.toMatch(`v${version} `))

  // Without new samples the model stays the same, and the page says so.
  await user.click(screen.getByText('立即训练'))
  await screen.findByText('没有新样本，模型保持不变')

  // The rating is read before leaving, as this page's elements are gone after the navigation.
  const rating = document.querySelector('.rating b')!.textContent
  await router.push('/ec/h5/home')
  await screen.findAllByText(new RegExp(`^当前舒适度 ${rating} 分`))
})

it('shows the new sample and model version even when the responses are lost', async () => {
  const { user, network } = await openClient(PATH, { as: 'manager' })
  await screen.findByText('各渠道预订量')
  const model = () => screen.getByText(/^v\d+ · 训练于/).textContent
  const [count, version] = [sampleCount(), model()]
  network.intercept('/api/v1/ec/comfort/admin/collect', loseReply)
  network.intercept('/api/v1/ec/comfort/admin/train', loseReply)
  await user.click(screen.getByText('采集样本'))
  // No message confirms the sample here; only the higher count shows that the page reloaded after
  // the lost response.
  await waitFor(() => expect(sampleCount()).toBeGreaterThan(count))
  await user.click(screen.getByText('立即训练'))
  await waitFor(() => expect(model()).not.toBe(version))
})

it('keeps the old figures when reloading fails, and offers to reload the samples', async () => {
  const { user, network } = await openClient(PATH, { as: 'manager' })
  await screen.findByText('各渠道预订量')
  // The first load of the samples must have been requested before the connection is cut, so that
  // it is the refresh that fails.
  await waitFor(() => expect(network.calls.filter(samplesCall)).toHaveLength(1))
  network.disconnect('/api/v1/ec/comfort/admin/overview')
  const restore = network.disconnect('/api/v1/ec/comfort/admin/samples')
  await user.click(screen.getByText('刷新'))

  await screen.findByText('没有更新成功，以下仍是之前的数据')
  screen.getByText('各渠道预订量')
  // The search is limited to this section so that the button found is the one that reloads the
  // samples.
  const samples = within(screen.getByText('最近投喂的样本').closest('section')!)
  const reloadButton = await samples.findByText('重新加载')
  // A failed load must not pass for an empty list.
  expect(samples.queryByText('暂无样本')).toBeNull()
  restore()
  await user.click(reloadButton)
  await samples.findAllByText('是')
})

it('shows placeholders for a park without model data', async () => {
  await openClient(PATH, {
    as: 'manager',
    prepare({ network }) {
      // The calls succeed but carry null, so the page must show its placeholders and not an error.
      network.intercept('/api/v1/ec/comfort/admin/', async () => Response.json({ code: 0, data: null }))
    },
  })
  await screen.findByText('暂无样本')
  for (const text of ['--', '暂无推理结果', '暂无预订数据', '还没有训练记录，先点「立即训练」'])
    screen.getByText(text)
  // The training threshold and the limits below must appear even though the service sent none.
  screen.getByText(/满 20 条自动训练一次/)
  screen.getByText(/保留 90 天 \/ 单租户上限 5000 条/)
})
