/*
 * Talks to the assistant page by keyboard and by a fake microphone, and checks what it shows,
 * sends and reads aloud. Browser speech is replaced by fakes that are installed again before each
 * test: one records spoken texts, the other lets a test decide when a sentence is heard. Chat
 * replies are intercepted where a test needs them lost, empty or delayed.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'
import { personas } from '#demo/ec/assistant/personaBook'

const PATH = '/ec/h5/ai'
const CHAT = '/api/v1/ec/ai/chat'

const spokenTexts: string[] = []
/**
 * `speak` records only texts that aren't blank. The silent utterance at the start of listening
 * therefore counts as a call but never appears in `spokenTexts`.
 */
const speechEngine = {
  getVoices: () => [{ lang: 'en-US' }, { lang: 'zh-CN' }],
  speak: vi.fn(({ text }: { text: string }) => text.trim() && spokenTexts.push(text)),
  cancel: vi.fn(),
}

/** Fake speech recognition: `hear` delivers a sentence. */
class Recogniser {
  /**
   * The page creates the recogniser itself, so the constructor leaves the newest one here for the
   * tests to drive.
   */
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
  /** Doesn't call `onend`: browsers call it only some time after the result. */
  hear(transcript: string) {
    // Nested like the browser's event: a list of results, each with a list of alternatives.
    this.onresult({ results: [[{ transcript }]] })
  }
}

beforeEach(() => {
  // Emptied in place, because `speak` keeps pushing to this same array.
  spokenTexts.length = 0
  speechEngine.cancel.mockClear()
  speechEngine.speak.mockClear()
  vi.stubGlobal('speechSynthesis', speechEngine)
  vi.stubGlobal('webkitSpeechRecognition', Recogniser)
  vi.stubGlobal(
    'SpeechSynthesisUtterance',
    class {
      constructor(readonly text: string) {}
    },
  )
})

const questionField = () => screen.findByLabelText<HTMLInputElement>('问题')

it('the assistant page reads answers aloud, and keeps one session until the page is left', async () => {
  const sent: object[] = []
  const { user, network, router } = await openClient(PATH)
  await screen.findByText(/我是潮音/)
  // Taken after the client has opened, so that the wrapper passes requests on to the `fetch` the
  // client works with.
  const browserFetch = globalThis.fetch
  vi.stubGlobal('fetch', (path: string, init?: RequestInit) => {
    if (path === CHAT) sent.push(JSON.parse(String(init!.body)))
    return browserFetch(path, init)
  })

  // A blank question must not be sent. The count of three requests further down would reveal it.
  await user.type(await questionField(), '   {Enter}')
  await user.type(await questionField(), '  停车场怎么收费 {Enter}')
  const answer = await screen.findByText(/每天最多 30 元/)
  // Only the answer is read aloud, not the greeting, which is already on the page.
  expect(spokenTexts).toEqual([answer.textContent])

  // An empty answer gets a fallback sentence, and a card with nothing but a status isn't shown.
  // The reply carries no session id, so the page has to keep the earlier one for the next
  // question.
  network.intercept(CHAT, async () =>
    Response.json({
      code: 200,
      data: { answer: '', suggestions: ['下一个问题'], card: { statusDesc: '无号' } },
    }),
  )
  await user.type(await questionField(), '嗯？{Enter}')
  await screen.findByText('抱歉，我没有理解你的问题。')
  expect(screen.queryByText(/无号/)).toBeNull()
  await user.click(screen.getByText('下一个问题'))
  await waitFor(() => expect(sent).toHaveLength(3))
  const [first, ...later] = sent as Array<{ message: string; sessionId?: string }>
  expect(first).toEqual({ message: '停车场怎么收费' })
  // The first question goes out without a session id. The two later ones must share the same one.
  expect(later.map(({ sessionId }) => sessionId)).toEqual([expect.any(String), later[0]!.sessionId])

  await router.push('/ec/h5/mine')
  // Waits until the page is really gone, otherwise the checks could still see the old
  // conversation.
  await waitFor(() => expect(screen.queryByRole('log')).toBeNull())
  expect(speechEngine.cancel).toHaveBeenCalled()
  await router.push(PATH)
  await screen.findByText(/我是潮音/)
  expect(screen.queryByText('停车场怎么收费')).toBeNull()
})

it('the assistant page keeps a question whose response is lost, and answers it when it is sent again', async () => {
  const { user, network } = await openClient(PATH)
  const reconnect = network.intercept(CHAT, loseReply)
  await user.type(await questionField(), '几点关门{Enter}')
  await screen.findByText('抱歉，AI 服务暂时不可用，请稍后再试。')
  screen.getByText('几点关门')
  // The apology is shown but not read aloud.
  expect(spokenTexts).toEqual([])
  reconnect()
  await user.type(await questionField(), '几点关门{Enter}')
  await screen.findByText(/17:30 清园/)
})

it('the assistant page recognises the visitor after their access token has expired', async () => {
  const { user } = await openClient(PATH, { as: 'tourist01' })
  // Only the middle part of the token is real: an expiry in seconds, here one minute ago.
  const endOf = (seconds: number) => `x.${btoa(JSON.stringify({ exp: seconds }))}.x`
  localStorage.setItem('tp_access_token', endOf(Date.now() / 1000 - 60))
  await user.type(await questionField(), '我的订单到哪了{Enter}')
  await screen.findByText(/您最近/)
})

it('the assistant page clears the conversation when the visitor signs out', async () => {
  const { user, auth } = await openClient(PATH, { as: 'tourist01' })
  await user.type(await questionField(), '我的订单到哪了{Enter}')
  await screen.findByText('我的订单到哪了')
  // Ends the session directly in the store, so the page must react to the change itself and not to
  // a button.
  auth.reset()
  await waitFor(() => expect(screen.queryByText('我的订单到哪了')).toBeNull())
})

it('the assistant page shows no error for a failed answer after the page was left', async () => {
  const { user, network, router } = await openClient(PATH)
  // Becomes the real `reject` only when the request starts. That is why the test waits for the
  // pending text before it leaves the page.
  let fail = () => {}
  network.intercept(CHAT, () => new Promise((_, reject) => (fail = () => reject(new TypeError('lost')))))
  await user.type(await questionField(), '几点关门{Enter}')
  await screen.findByText('正在为你讲解…')
  await router.push('/ec/h5/trip')
  await screen.findByText('生成行程单')
  fail()
  // Gives the rejection time to reach its handlers. Without this pause, the missing error text
  // would prove nothing.
  await new Promise((resolve) => setTimeout(resolve))
  expect(screen.queryByText(/^无法连接到服务/)).toBeNull()
})

it('the assistant page reads nothing aloud while listening, and sends the recognised question unless an answer is pending', async () => {
  const { user, network } = await openClient(PATH)
  await user.click(await screen.findByLabelText('语音提问'))
  expect(speechEngine.cancel).toHaveBeenCalled()
  // An empty text within the click, so that the browser allows speech later.
  expect(speechEngine.speak).toHaveBeenCalledTimes(1)
  await screen.findByPlaceholderText('正在聆听，请说话…')
  Recogniser.last.hear('能带宠物吗')
  await screen.findByText(/宠物寄养处/)
  expect(spokenTexts).toHaveLength(1)
  // Comes after the answer on purpose: the answer had to be read aloud although the browser hadn't
  // yet reported the end of listening.
  Recogniser.last.onend()

  // Holds each reply back until the test calls `respond`, which always belongs to the latest
  // request.
  let respond = () => {}
  network.intercept(CHAT, async (pass) => {
    await new Promise<void>((resolve) => (respond = resolve))
    return pass()
  })
  // Listening starts again and nothing is heard yet, so the typed question's answer arrives while
  // the microphone is on and must stay silent: the count remains 1.
  await user.click(screen.getByLabelText('语音提问'))
  await user.type(await questionField(), '几点关门{Enter}')
  await screen.findByText('正在为你讲解…')
  respond()
  await screen.findByText(/17:30 清园/)
  expect(spokenTexts).toHaveLength(1)

  await user.type(await questionField(), '停车费怎么算{Enter}')
  await screen.findByText('正在为你讲解…')
  // An answer is still pending, so the recognised text goes into the field instead of being sent.
  // Listening is over by then, and the pending answer is read aloud.
  Recogniser.last.hear('厕所在哪')
  await waitFor(async () => expect((await questionField()).value).toBe('厕所在哪'))
  respond()
  await screen.findByText(/每天最多 30 元/)
  expect(spokenTexts).toHaveLength(2)
  expect(within(screen.getByRole('log')).queryByText('厕所在哪')).toBeNull()
})

// The first two errors have their own sentences, while `network` gets the general one. In each
// case the button must return to its initial label.
it.each([
  ['not-allowed', '麦克风权限被拒绝，请允许后重试'],
  ['audio-capture', '没有找到麦克风，请手动输入'],
  ['network', '语音识别失败，请重试'],
])('the assistant page explains the microphone error %s, and can listen again', async (error, sentence) => {
  const { user } = await openClient(PATH)
  await user.click(await screen.findByLabelText('语音提问'))
  Recogniser.last.onerror({ error })
  await screen.findByText(sentence)
  await screen.findByLabelText('语音提问')
})

it('the assistant page explains that the browser has no speech recognition', async () => {
  // Lasts for this test only, as `beforeEach` installs the fake again.
  vi.stubGlobal('webkitSpeechRecognition', undefined)
  const { user } = await openClient(PATH)
  await user.click(await screen.findByLabelText('语音提问'))
  await screen.findByText('当前浏览器不支持语音识别，请使用 Chrome/Edge 或手动输入')
})

// The type is accepted in either case. Without an image address the picture is still there, but
// under a general name instead of the persona's.
it.each([
  [{ avatarType: 'image', imageUrl: '/a.png' }, 'img', '岩伯'],
  [{ avatarType: 'IMAGE' }, 'img', 'AI 数字人讲解员'],
])('the assistant page shows the persona %o', async (persona, role, name) => {
  await openClient(PATH, {
    prepare({ service }) {
      const table = personas(service.world.tenant(1))
      const [first] = table.all()
      // Changes the stored record in place before the page is checked. The tags are split at
      // Chinese and Western separators, and only the first four are shown.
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
