/*
 * Tests the assistant through the API client against the demo service: which source answers a
 * question, who gets to see an order, and how feeding knowledge changes answers, logs and figures.
 * callAs signs a user in and returns the service; handing that service to a later callAs changes
 * the user but keeps the data, which the order test needs.
 */
import { expect, it } from 'vitest'
import { callAs, connect } from '#testing'
import { modelUses } from '#demo/cloud/tokenLedger'
import { DEMO_TENANT_ID } from '#demo/core/world'
import { storageKeys } from '@/core/lib/storage'
import { pageRows } from '@/core/lib/paging'
import { ecAiApi, ecAiKbApi } from '@/core/api/ec/assistant'
import { orderBook } from '#demo/orders/orderBook'

const PAGE = { page: 1, size: 50 }
const ask = async (message: string) => (await ecAiApi.chat({ message }))!

// Each row holds a question, the expected hitKnowledge and words of the answer. Undefined means
// that no source answered and the fallback text came instead.
it.each([
  ['停车场怎么收费？', 'faq:停车场怎么收费', '每天最多 30 元'],
  ['成人票多少钱？', 'faq:门票多少钱、在哪里买', '各票型的价格'],
  ['成人票能改签吗', 'faq:门票可以退吗', '申请退款'],
  ['推荐一个雨天游览路线', 'kb:下雨天可以去哪里玩', '室内路线'],
  ['有没有适合徒步的路线', 'route:悬崖栈道线', '栈道入口 → '],
  ['今日客流如何', 'faq:今日客流', '检票入园'],
  ['现在人多吗', 'faq:今日客流', '检票入园'],
  ['<img src=x onerror=alert(1)> 停车', 'faq:停车场怎么收费', '每天最多 30 元'],
  ['停车'.repeat(1000), 'faq:停车场怎么收费', '每天最多 30 元'],
  ['停车场附近有赌场吗', 'sensitive:赌场', '不能回答'],
  ['今天有渡船吗', 'faq:离岛摆渡船', '往返老码头与礁石岛'],
  ['有没有温泉', undefined, '0574-66180000'],
  ['表演什么时候开始', undefined, '还不会回答'],
  ['订单什么时候发货', undefined, '还不会回答'],
  ['什么时候退潮', 'kb:潮汐表怎么看，什么时候可以下滩', '退潮前后'],
  ['推荐一条观光路线', 'route:经典半日游', '东大门 → '],
  ['观光车在哪坐', 'faq:环湾观光车', '停靠五站'],
  ['自驾路线推荐', 'route:经典半日游', '东大门 → '],
  ['两天怎么玩', 'route:经典半日游', '「行程规划」'],
  ['三天自驾带孩子怎么玩', 'route:亲子观鸟线', '「行程规划」'],
  ['有没有适合孩子的路线', 'route:亲子观鸟线', '带孩子'],
  ['有小孩推荐什么路线', 'route:亲子观鸟线', '带孩子'],
  ['带老人去哪里好玩', 'route:经典半日游', '东大门 → '],
  ['停车攻略', 'faq:停车场怎么收费', '每天最多 30 元'],
  ['自驾有车位吗', 'faq:停车场怎么收费', '每天最多 30 元'],
  ['Where is the toilet?', undefined, 'only answer questions in Chinese'],
])('answers "%s"', async (question, source, words) => {
  await callAs('tourist01')
  const { answer, hitKnowledge } = await ask(question)
  expect(answer).toContain(words)
  expect(hitKnowledge).toBe(source)
})

it('answers from an entry that was added today, found by its one meaningful word', async () => {
  await callAs('manager')
  // The word 渡船 is only in the content, so the entry scores just 1. That is enough because the
  // question has a single term and no other entry matches.
  await ecAiKbApi.feedText({ title: '今日停航', content: '因海上大风，离岛摆渡船今日停航。' })
  expect((await ecAiKbApi.searchTest('今天有渡船吗', 8))!.terms).toEqual(['渡船'])
  // Without the new entry, the same question leads to faq:离岛摆渡船, as in the table above.
  expect(await ask('今天有渡船吗')).toMatchObject({ hitKnowledge: 'kb:今日停航' })
})

it('shows an order only to its owner and to staff', async () => {
  const service = await callAs('tourist01')
  const { card } = await ask('我的订单到哪了')
  const { orderNo } = card!
  const ticketOrderNo = orderBook(service.world.tenant(DEMO_TENANT_ID)).orders[0]!.orderNo
  expect(orderNo).toBeTruthy()
  // The number is sent in lower case to check that the search ignores case.
  expect((await ask(`帮我查 ${orderNo!.toLowerCase()}`)).card).toEqual(card)
  expect((await ask(ticketOrderNo)).card).toBeUndefined()

  // A user without the rights gets the same text as for a number that doesn't exist, so the answer
  // doesn't reveal that there is such an order.
  await callAs('leader01', service)
  const refused = await ask(`查订单${orderNo}`)
  expect(refused.card).toBeUndefined()
  expect(refused.answer).toBe(`没有查到订单 ${orderNo}。我只能查您本人的订单，请核对订单号。`)
  await callAs('manager', service)
  expect((await ask(ticketOrderNo)).card).toMatchObject({ orderNo: ticketOrderNo, productType: '门票' })

  // Without the stored access token the question comes from a guest, who is asked to sign in
  // before any order is looked up.
  localStorage.removeItem(storageKeys.access)
  connect(service)
  expect((await ask(`查订单${orderNo}`)).answer).toContain('登录')
})

it('logs a failed upload without learning from it', async () => {
  const service = await callAs('manager')
  const before = (await ecAiKbApi.modelOverview())!.entryCount
  // The file type is accepted, so this upload fails only later, when no text can be read from it.
  const noText = new File(['%PDF-1.7 \0\0'], 'guide.pdf')
  await expect(ecAiKbApi.feedDoc(noText)).rejects.toThrow('读不出文件里的文字')
  await expect(ecAiKbApi.feedVideo(new File(['text'], 'tour.mp4'))).rejects.toThrow('不支持的文件格式')
  // The newest line comes first, so the video, fed last, is ahead of the PDF.
  const feeds = pageRows(await ecAiKbApi.feedList(PAGE))
  expect(feeds.slice(0, 2)).toMatchObject([
    { fileName: 'tour.mp4', status: 2, failCount: 1, message: '不支持的文件格式' },
    { fileName: 'guide.pdf', status: 2, failCount: 1 },
  ])
  expect((await ecAiKbApi.modelOverview())!.entryCount).toBe(before)

  const usesOf = () => modelUses(service.world.platform).where(({ scene }) => scene === '知识投喂')
  expect(usesOf()).toEqual([])
  await ecAiKbApi.feedDoc(new File(['# 夜游\n灯塔每周六晚开放夜游。'], 'night.md'), {
    title: '夜游',
    tags: '晚上',
  })
  expect(usesOf()).toHaveLength(1)
  // Only the tags contain 晚上, not the title or the content, so this answer depends on the tags
  // being searched.
  expect(await ask('晚上有什么活动')).toMatchObject({ hitKnowledge: 'kb:夜游' })
})
