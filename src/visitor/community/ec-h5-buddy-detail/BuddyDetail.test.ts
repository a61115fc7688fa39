/*
 * Runs the buddy post page against the demo service, and checks both what the visitor sees and
 * what the service has recorded. A test opens the page as a user or a guest, may make requests
 * fail, get lost or be refused, acts on the page, and then looks at the screen or reads the
 * records through `sentMessages` and `posts`. The records show what the screen can't: that a retry
 * after a lost response has stored nothing twice. Voice tests call `fakeMicrophone` before
 * pressing the button, because it replaces the recorder and the clock.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { fireEvent, loseReply, loseReplyAndRecord, openClient, screen, signInTo, waitFor } from '#testing'
import { messages, posts } from '#demo/ec/buddies/buddyBook'
import type { DemoService } from '#demo/index'

// The post of another user, with two free places.
const PATH = '/ec/h5/buddy/1'
const SEND = '/api/v1/ec/buddy/message'

/**
 * What user 9 has sent to post 1, in one list: a text message gives its content, a voice message
 * its length in seconds. So a test expects ['几点集合？'] for a text and [4] for a recording.
 */
const sentMessages = ({ world }: DemoService) =>
  messages(world.tenant(1))
    .where(({ postId, userId }) => postId === 1 && userId === 9)
    .map(({ content, voiceSeconds }) => content ?? voiceSeconds)

it('the buddy post page sends a message once when the response is lost, and restores the text of a refused one', async () => {
  const { user, network, service } = await openClient(PATH, { as: 'tourist01' })
  const messageField = await screen.findByLabelText<HTMLInputElement>('留言')
  const reconnect = network.intercept(SEND, loseReply)
  // The leading spaces are typed on purpose: the message is trimmed before it is sent, and the
  // record below has none.
  await user.type(messageField, '  几点集合？{Enter}')
  await screen.findByText('已发送')
  await screen.findByText('几点集合？')
  reconnect()

  // A refusal comes as an error code in an ordinary response, so the page knows that the message
  // wasn't stored and can put the text back.
  network.intercept(SEND, async () => Response.json({ code: 1001, message: '留言太频繁，请稍后再试' }))
  await user.type(messageField, '带伞吗{Enter}')
  await screen.findByText('留言太频繁，请稍后再试')
  expect(messageField.value).toBe('带伞吗')
  expect(sentMessages(service)).toEqual(['几点集合？'])
})

it('the buddy post page sends a message once when neither the response nor the post arrives', async () => {
  const { user, network, service } = await openClient(PATH, { as: 'tourist01' })
  const messageField = await screen.findByLabelText<HTMLInputElement>('留言')
  // The page can't find out whether the message was stored, because loading the post fails too. It
  // has to treat the message as unsent and put it back in the field.
  const reconnect = loseReplyAndRecord(network, SEND, '/api/v1/ec/buddy/1')
  await user.type(messageField, '几点集合？{Enter}')
  await waitFor(() => expect(messageField.value).toBe('几点集合？'))
  reconnect()
  // The same text makes the same request, for which the draft remembers how many equal messages
  // the post had. The page loads the post first, finds one more than that, and reports success
  // without sending again.
  await user.type(messageField, '{Enter}')
  await screen.findByText('已发送')
  expect(sentMessages(service)).toEqual(['几点集合？'])
})

it('the buddy post page shows a sent message even when reloading the post fails', async () => {
  const { user, network } = await openClient(PATH, { as: 'tourist01' })
  const messageField = await screen.findByLabelText('留言')
  network.disconnect('/api/v1/ec/buddy/1')
  await user.type(messageField, '几点出发{Enter}')
  await screen.findByText('重新加载')
  // The message is shown although the post couldn't be loaded again, and it is there once. The
  // value of an input field isn't matched by `getAllByText`.
  expect(screen.getAllByText('几点出发')).toHaveLength(1)
})

it('the buddy post page restores a guest’s text after they have signed in, and only for them', async () => {
  const { user, router, auth, service } = await openClient(PATH)
  await user.type(await screen.findByLabelText('留言'), '算我一个{Enter}')
  await waitFor(() => expect(router.currentRoute.value.fullPath).toBe(`/login/h5?redirect=${PATH}`))
  // The guest's draft passes to the first user who opens the post after signing in, here
  // tourist01.
  auth.persist(await signInTo(service, 'tourist01'))
  await router.push(PATH)
  expect((await screen.findByLabelText<HTMLInputElement>('留言')).value).toBe('算我一个')

  await router.push('/ec/h5/buddy-mine')
  // The old field must be gone first, or the query after the next sign-in could find it instead of
  // the new page's field.
  await waitFor(() => expect(screen.queryByLabelText('留言')).toBeNull())
  auth.persist(await signInTo(service, 'leader01'))
  await router.push(PATH)
  expect((await screen.findByLabelText<HTMLInputElement>('留言')).value).toBe('')
})

it('the buddy post page signs the visitor up once with the typed phone number, and then shows the author’s number', async () => {
  const { user, network, service } = await openClient(PATH, { as: 'tourist01' })
  await screen.findByText(/报名通过后可见/)
  // The response to the sign-up is lost, yet the page has to find out that it succeeded.
  network.intercept('/api/v1/ec/buddy/join', loseReply)
  await user.click(await screen.findByText('报名加入'))
  await user.type(await screen.findByLabelText('手机号'), '12900010009')
  await user.click(screen.getByText('确认报名'))
  await screen.findByText('手机号格式不对')
  await user.clear(screen.getByLabelText('手机号'))
  await user.type(screen.getByLabelText('手机号'), '13700020077')
  await user.click(screen.getByText('确认报名'))
  await screen.findByText('报名成功')
  await screen.findByText('13700020001')
  // The last joiner is the visitor, recorded with the corrected number and not with the one that
  // was rejected.
  expect(posts(service.world.tenant(1)).get(1).joiners.at(-1)!.phone).toBe('13700020077')
  // The button now only states that the visitor has joined. Pressing it must not open the form for
  // a second sign-up.
  await user.click(screen.getByText('已报名', { selector: 'button' }))
  expect(screen.queryByRole('dialog', { name: '报名加入' })).toBeNull()
})

it('the buddy post page offers "重新加载" after a connection failure instead of reporting a missing post', async () => {
  const { user } = await openClient(PATH, {
    prepare: ({ network }) => {
      // Only the first request fails: the handler removes itself before it throws, so "重新加载"
      // reaches the service. `fetch` reports a lost connection as a `TypeError` too.
      const reconnect = network.intercept('/api/v1/ec/buddy/1', async () => {
        reconnect()
        throw new TypeError('no connection')
      })
    },
  })
  await screen.findByText('无法连接到服务，请确认后端已启动')
  expect(screen.queryByText('搭子帖不存在或已被删除')).toBeNull()
  await user.click(screen.getByText('重新加载'))
  await screen.findByText('早起走海岸古道，缺 2 人拼车')
})

it('the buddy post page removes an open post from the screen after it was hidden', async () => {
  const { user, service } = await openClient(PATH, { as: 'tourist01' })
  await screen.findByText('早起走海岸古道，缺 2 人拼车')
  // Changes only the service's records. The open page still shows the post, and learns that it is
  // hidden when the message is sent.
  posts(service.world.tenant(1)).change(1, { status: 4 })
  await user.type(screen.getByLabelText('留言'), '还有位置吗{Enter}')
  await waitFor(() => expect(screen.queryByText('早起走海岸古道，缺 2 人拼车')).toBeNull())
  expect(screen.queryByLabelText('留言')).toBeNull()
})

it('the buddy post page keeps the post when the service refuses to reload it so soon', async () => {
  const { user, network } = await openClient(PATH, { as: 'tourist01' })
  const messageField = await screen.findByLabelText('留言')
  // The message itself gets through, and only loading the post again is refused. Status 429 says
  // nothing about whether the post exists, so the page must not treat it as missing.
  network.intercept('/api/v1/ec/buddy/1', async () =>
    Response.json({ code: 429, msg: '访问太频繁' }, { status: 429 }),
  )
  await user.type(messageField, '几点出发{Enter}')
  await screen.findByText('重新加载')
  screen.getByText('早起走海岸古道，缺 2 人拼车')
})

it('the buddy post page opens a post that has an invalid picture URL', async () => {
  await openClient(PATH, {
    prepare({ service }) {
      // The number 7 isn't a URL and is left out. The remaining picture is then counted as the
      // first, and there is no second.
      posts(service.world.tenant(1)).change(1, { imagesJson: '[7, "/1.jpg"]' })
    },
  })
  await screen.findByLabelText('查看第 1 张图片')
  expect(screen.queryByLabelText('查看第 2 张图片')).toBeNull()
})

it('the buddy post page shows that another visitor has taken the last place', async () => {
  const { user, service } = await openClient(PATH, { as: 'tourist01' })
  await user.click(await screen.findByText('报名加入'))
  // Fills the post while the form is open, so the page notices only when the visitor confirms.
  posts(service.world.tenant(1)).change(1, { expectNum: 1 })
  await user.click(await screen.findByText('确认报名'))
  await screen.findByText('已满员', { selector: 'button' })
  // The form stays open with its contents after the refusal.
  expect(screen.getByLabelText<HTMLInputElement>('称呼').value).toBe('叶初晴')
})

it('the buddy post page restores a message that failed to send after the page was left, and sends it with the next click', async () => {
  const { user, router, network, service, auth } = await openClient(PATH, { as: 'tourist01' })
  // Looks the field up each time, because coming back to the page creates a new one.
  const messageField = () => screen.findByLabelText<HTMLInputElement>('留言')
  const leaveAndReturn = async () => {
    const before = await messageField()
    await router.push('/ec/h5/buddy-mine')
    await router.push(PATH)
    await waitFor(() => expect(before.isConnected).toBe(false))
  }
  let failSending = () => {}
  // Holds the request open until `failSending` is called, so that it can fail after the visitor
  // has left the page and returned.
  const reconnect = network.intercept(SEND, () => {
    return new Promise((_, fail) => (failSending = () => fail(new TypeError('no connection'))))
  })
  await user.type(await messageField(), '断网时发的话{Enter}')
  await leaveAndReturn()
  const later = await messageField()
  const recover = network.disconnect('/api/v1/ec/buddy')
  failSending()
  // The request was started by the old page, but its text appears in the new page's field, because
  // both work on the same draft.
  await waitFor(() => expect(later.value).toBe('断网时发的话'))
  recover()
  reconnect()
  await fireEvent.click(screen.getByText('发送'))
  await screen.findByText('已发送')
  expect(sentMessages(service)).toEqual(['断网时发的话'])

  // This text belongs to tourist01, so leader01 must find an empty field on the same device.
  await user.type(later, '只给自己看')
  auth.persist(await signInTo(service, 'leader01'))
  await leaveAndReturn()
  expect((await messageField()).value).toBe('')
})

it('the buddy post page restores the join form after the visitor has signed in again', async () => {
  const { user, router, auth, service } = await openClient(PATH, { as: 'tourist01' })
  const before = await screen.findByText('报名加入')
  await user.click(before)
  await user.type(await screen.findByLabelText('备注'), '有车可以开')
  // The session ends while the form is open, so what was typed has to outlive both the sign-out
  // and the page.
  auth.reset()
  await router.push(`/login/h5?redirect=${PATH}`)
  auth.persist(await signInTo(service, 'tourist01'))
  await router.push(PATH)
  // Waits until the old page is removed.
  await waitFor(() => expect(before.isConnected).toBe(false))
  await fireEvent.click(await screen.findByText('报名加入'))
  expect((await screen.findByLabelText<HTMLInputElement>('备注')).value).toBe('有车可以开')
})

/** Installs a fake microphone, and a clock that moves on only by `pass`. */
function fakeMicrophone(granted: Promise<unknown> = Promise.resolve()) {
  const track = { stop: vi.fn() }
  const getUserMedia = async () => {
    // Waits as the browser does while it asks for permission. A test can pass its own promise to
    // decide when that ends.
    await granted
    return { getTracks: () => [track] }
  }
  class Recorder {
    /**
     * Supports a single type, so the recorder has to go past the types it prefers to find it.
     */
    static isTypeSupported = (type: string) => type === 'audio/mp4'
    state = 'recording'
    mimeType = 'audio/mp4'
    ondataavailable = (_: object) => {}
    onstop = () => {}
    start() {}
    stop() {
      // Keeps the order of a real recorder: it is inactive first, then hands over the data, and
      // calls `onstop` last. The file is put together after `onstop`, so data that came later
      // would be missing.
      this.state = 'inactive'
      this.ondataavailable({ data: new Blob(['\0\0\0\x18ftypmp42']) })
      this.onstop()
    }
  }
  vi.stubGlobal('MediaRecorder', Recorder)
  // Must be configurable, or it couldn't be deleted after the test. The test of a browser that
  // can't record depends on that.
  Object.defineProperty(navigator, 'mediaDevices', { value: { getUserMedia }, configurable: true })
  let now = 1000
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => now)
  onTestFinished(() => {
    clock.mockRestore()
    Reflect.deleteProperty(navigator, 'mediaDevices')
  })
  // For example, `pass(1.9)` moves the clock from 1000 to 2900 milliseconds.
  return { track, pass: (seconds: number) => (now += seconds * 1000) }
}

const microphone = () => screen.findByRole('button', { name: '按住说话' })

// Each row has the title, the seconds that pass, how the recording ends, the notice, and the
// lengths sent. Parts of a second are dropped, so 1.9 is sent as 1. After 75 seconds the recording
// has ended by itself and counts as 60, and 0.8 is too short to send.
it.each<[string, number, (button: HTMLElement) => unknown, string, number[]]>([
  ['sends a recording when the button is released', 1.9, fireEvent.pointerUp, '语音已发送', [1]],
  ['sends a recording automatically after a minute', 75, () => {}, '语音已发送', [60]],
  ['does not send a recording shorter than a second', 0.8, fireEvent.pointerUp, '说话时间太短啦', []],
])('the buddy post page %s', async (_, seconds, end, notice, sent) => {
  const { track, pass } = fakeMicrophone()
  const { service } = await openClient(PATH, { as: 'tourist01' })
  const button = await microphone()
  await fireEvent.pointerDown(button)
  await screen.findByText('松开发送，上滑取消')
  pass(seconds)
  end(button)
  await screen.findByText(notice)
  expect(sentMessages(service)).toEqual(sent)
  // The microphone is released even if the recording was too short to send.
  expect(track.stop).toHaveBeenCalled()
})

it('the buddy post page discards a recording when the finger slides up', async () => {
  const { track, pass } = fakeMicrophone()
  const { service, network } = await openClient(PATH, { as: 'tourist01' })
  const button = await microphone()
  await fireEvent.pointerDown(button)
  await screen.findByText('松开发送，上滑取消')
  pass(5)
  // A negative position is above the top edge of the window, and so above the button.
  await fireEvent.pointerMove(button, { clientY: -1 })
  await screen.findByText('松开手指，取消发送')
  await fireEvent.pointerUp(button)
  await waitFor(() => expect(track.stop).toHaveBeenCalled())
  // Nothing was uploaded either: a discarded recording must not leave the device.
  expect(network.calls.filter((call) => call.includes('voice'))).toEqual([])
  expect(sentMessages(service)).toEqual([])
})

it('the buddy post page records nothing when the button is released before the microphone is allowed', async () => {
  let grant = () => {}
  // The promise stays open until `grant` is called, which happens after the button was released.
  const { track } = fakeMicrophone(new Promise<void>((resolve) => (grant = resolve)))
  await openClient(PATH, { as: 'tourist01' })
  const button = await microphone()
  await fireEvent.pointerDown(button)
  await fireEvent.pointerUp(button)
  grant()
  await screen.findByText('请按住话筒说话')
  // The permission came too late for a recording, but the browser has opened the microphone by
  // then, so it must be closed again.
  expect(track.stop).toHaveBeenCalled()
  expect(screen.queryByText('松开发送，上滑取消')).toBeNull()
})

it('the buddy post page releases the microphone when the page is left', async () => {
  const { track } = fakeMicrophone()
  const { router } = await openClient(PATH, { as: 'tourist01' })
  await fireEvent.pointerDown(await microphone())
  await screen.findByText('松开发送，上滑取消')
  await router.push('/ec/h5/buddy-mine')
  // Nobody has released the button, so leaving the page has to stop the recording.
  await waitFor(() => expect(track.stop).toHaveBeenCalled())
})

it('the buddy post page keeps a recording that failed to send, and can send it again', async () => {
  const { pass } = fakeMicrophone()
  const { user, service, network } = await openClient(PATH, { as: 'tourist01' })
  // Only the upload fails. The recording stays on the page with its length, and "重新发送" starts with
  // the upload again.
  const reconnect = network.disconnect('/api/v1/ec/buddy/voice/upload')
  const button = await microphone()
  await fireEvent.pointerDown(button)
  await screen.findByText('松开发送，上滑取消')
  pass(4)
  await fireEvent.pointerUp(button)
  await screen.findByText(/语音 4″ 未发送/)
  reconnect()
  await user.click(screen.getByText('重新发送'))
  await screen.findByText('语音已发送')
  expect(sentMessages(service)).toEqual([4])
})

it('the buddy post page explains that the browser can’t record', async () => {
  await openClient(PATH, { as: 'tourist01' })
  // No microphone is installed in this test, so pressing the button can only lead to the
  // explanation.
  await fireEvent.pointerDown(await microphone())
  await screen.findByText('当前浏览器不支持录音，请用文字留言')
})
