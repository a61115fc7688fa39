import { beforeEach, expect, it, vi } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'
import { personas } from '#demo/ec/assistant/personaBook'

const PATH = '/ec/h5/ai'
const CHAT = '/api/v1/ec/ai/chat'

const spoken: string[] = []
const voice = {
  getVoices: () => [{ lang: 'en-US' }, { lang: 'zh-CN' }],
  speak: vi.fn(({ text }: { text: string }) => text.trim() && spoken.push(text)),
  cancel: vi.fn(),
}

/** Hears what the test says. */
class Recogniser {
  static last: Recogniser
  onresult = (_: object) => {}
  onerror = (_: object) => {}
  onend = () => {}
  start = vi.fn()
  stop = vi.fn()
  abort = vi.fn()
  constructor() {
    Recogniser.last = this
  }
  /** Browsers say only some time later that they have stopped to listen. */
  hear(transcript: string) {
    this.onresult({ results: [[{ transcript }]] })
  }
}

beforeEach(() => {
  spoken.length = 0
  voice.cancel.mockClear()
  voice.speak.mockClear()
  vi.stubGlobal('speechSynthesis', voice)
  vi.stubGlobal('webkitSpeechRecognition', Recogniser)
  vi.stubGlobal(
    'SpeechSynthesisUtterance',
    class {
      constructor(readonly text: string) {}
    },
  )
})

const box = () => screen.findByLabelText<HTMLInputElement>('问题')

it('talks with one visitor in one conversation, aloud, and ends it with the page', async () => {
  const sent: object[] = []
  const { user, network, router } = await openClient(PATH)
  await screen.findByText(/我是潮音/)
  const browserFetch = globalThis.fetch
  vi.stubGlobal('fetch', (path: string, init?: RequestInit) => {
    if (path === CHAT) sent.push(JSON.parse(String(init!.body)))
    return browserFetch(path, init)
  })

  await user.type(await box(), '   {Enter}')
  await user.type(await box(), '  停车场怎么收费 {Enter}')
  const answer = await screen.findByText(/每天最多 30 元/)
  expect(spoken).toEqual([answer.textContent])

  network.intercept(CHAT, async () =>
    Response.json({
      code: 200,
      data: { answer: '', suggestions: ['下一个问题'], card: { statusDesc: '无号' } },
    }),
  )
  await user.type(await box(), '嗯？{Enter}')
  await screen.findByText('抱歉，我没有理解你的问题。')
  expect(screen.queryByText(/无号/)).toBeNull()
  await user.click(screen.getByText('下一个问题'))
  await waitFor(() => expect(sent).toHaveLength(3))
  const [first, ...later] = sent as Array<{ message: string; sessionId?: string }>
  expect(first).toEqual({ message: '停车场怎么收费' })
  expect(later.map(({ sessionId }) => sessionId)).toEqual([expect.any(String), later[0]!.sessionId])

  await router.push('/ec/h5/mine')
  await waitFor(() => expect(screen.queryByRole('log')).toBeNull())
  expect(voice.cancel).toHaveBeenCalled()
  await router.push(PATH)
  await screen.findByText(/我是潮音/)
  expect(screen.queryByText('停车场怎么收费')).toBeNull()
})

it('keeps the question when its answer gets lost, and answers it when it is asked again', async () => {
  const { user, network } = await openClient(PATH)
  const reconnect = network.intercept(CHAT, loseReply)
  await user.type(await box(), '几点关门{Enter}')
  await screen.findByText('抱歉，AI 服务暂时不可用，请稍后再试。')
  screen.getByText('几点关门')
  expect(spoken).toEqual([])
  reconnect()
  await user.type(await box(), '几点关门{Enter}')
  await screen.findByText(/17:30 清园/)
})

it('knows a visitor whose token ran out while the phone slept', async () => {
  const { user } = await openClient(PATH, { as: 'tourist01' })
  const endOf = (seconds: number) => `x.${btoa(JSON.stringify({ exp: seconds }))}.x`
  localStorage.setItem('tp_access_token', endOf(Date.now() / 1000 - 60))
  await user.type(await box(), '我的订单到哪了{Enter}')
  await screen.findByText(/您最近/)
})

it('tells the next visitor at the phone nothing of what the last one was told', async () => {
  const { user, auth } = await openClient(PATH, { as: 'tourist01' })
  await user.type(await box(), '我的订单到哪了{Enter}')
  await screen.findByText('我的订单到哪了')
  auth.reset()
  await waitFor(() => expect(screen.queryByText('我的订单到哪了')).toBeNull())
})

it('says nothing of a failed answer on the page that the visitor went on to', async () => {
  const { user, network, router } = await openClient(PATH)
  let fail = () => {}
  network.intercept(CHAT, () => new Promise((_, reject) => (fail = () => reject(new TypeError('lost')))))
  await user.type(await box(), '几点关门{Enter}')
  await screen.findByText('正在为你讲解…')
  await router.push('/ec/h5/trip')
  await screen.findByText('生成行程单')
  fail()
  await new Promise((resolve) => setTimeout(resolve))
  expect(screen.queryByText(/^无法连接到服务/)).toBeNull()
})

it('is silent while it listens, and asks what it heard unless an answer is on its way', async () => {
  const { user, network } = await openClient(PATH)
  await user.click(await screen.findByLabelText('语音提问'))
  expect(voice.cancel).toHaveBeenCalled()
  // Silence, so that the press allows the answer to be heard.
  expect(voice.speak).toHaveBeenCalledTimes(1)
  await screen.findByPlaceholderText('正在聆听，请说话…')
  Recogniser.last.hear('能带宠物吗')
  await screen.findByText(/宠物寄养处/)
  expect(spoken).toHaveLength(1)
  Recogniser.last.onend()

  let answer = () => {}
  network.intercept(CHAT, async (pass) => {
    await new Promise<void>((resolve) => (answer = resolve))
    return pass()
  })
  await user.click(screen.getByLabelText('语音提问'))
  await user.type(await box(), '几点关门{Enter}')
  await screen.findByText('正在为你讲解…')
  answer()
  await screen.findByText(/17:30 清园/)
  expect(spoken).toHaveLength(1)

  await user.type(await box(), '停车费怎么算{Enter}')
  await screen.findByText('正在为你讲解…')
  Recogniser.last.hear('厕所在哪')
  await waitFor(async () => expect((await box()).value).toBe('厕所在哪'))
  answer()
  await screen.findByText(/每天最多 30 元/)
  expect(spoken).toHaveLength(2)
  expect(within(screen.getByRole('log')).queryByText('厕所在哪')).toBeNull()
})

it.each([
  ['not-allowed', '麦克风权限被拒绝，请允许后重试'],
  ['audio-capture', '没有找到麦克风，请手动输入'],
  ['network', '语音识别失败，请重试'],
])('says what to do after %s, and can be tried again', async (error, sentence) => {
  const { user } = await openClient(PATH)
  await user.click(await screen.findByLabelText('语音提问'))
  Recogniser.last.onerror({ error })
  await screen.findByText(sentence)
  await screen.findByLabelText('语音提问')
})

it('says what to do in a browser that cannot listen', async () => {
  vi.stubGlobal('webkitSpeechRecognition', undefined)
  const { user } = await openClient(PATH)
  await user.click(await screen.findByLabelText('语音提问'))
  await screen.findByText('当前浏览器不支持语音识别，请使用 Chrome/Edge 或手动输入')
})

it.each([
  [{ avatarType: 'image', imageUrl: '/a.png' }, 'img', '岩伯'],
  [{ avatarType: 'IMAGE' }, 'img', 'AI 数字人讲解员'],
])('shows a guide %o', async (persona, role, name) => {
  await openClient(PATH, {
    prepare({ service }) {
      const table = personas(service.world.tenant(1))
      const [first] = table.all()
      Object.assign(first!, persona, { personaName: '岩伯', tags: '一，二、三;四；五|六' })
    },
  })
  await screen.findByRole('heading', { name: '岩伯' })
  screen.getByRole(role, { name })
  expect(screen.getAllByRole('listitem').map(({ textContent }) => textContent)).toEqual([
    '一',
    '二',
    '三',
    '四',
  ])
})
