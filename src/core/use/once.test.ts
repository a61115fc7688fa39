import { describe, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { screen, waitFor } from '#testing'
import { ApiError, http } from '@/core/http'
import { NO_REPLY } from '@/core/http/errors'
import { useOnce } from './once'

const REQUEST = { orderNo: 'C1', amountCent: 2000 }
const lostLine = () => Promise.reject(new TypeError('no connection'))
const refusal = async () => Response.json({ code: 3105, msg: '不可退' })
const answer = async () => Response.json({ code: 0, data: { refundNo: 'R1' } })

/** A refund through the real transport; the record is what `isDone` says, or can't be read. */
function refundDesk(...replies: Array<() => Promise<Response>>) {
  const keys: Array<string | null> = []
  vi.stubGlobal('fetch', async (_path: string, { headers }: RequestInit) => {
    keys.push(new Headers(headers).get('Idempotency-Key'))
    return replies.shift()!()
  })
  const { once, unsure } = useOnce()
  const isDone = vi.fn<() => Promise<boolean>>()
  const send = (key: string) => http.post('/api/v1/refund', REQUEST, { headers: { 'Idempotency-Key': key } })
  const press = (more = {}) => once({ request: REQUEST, send, isDone, failed: '退票失败', ...more })
  return { press, send, unsure, isDone, keys }
}

/** Reads a sentence that stays until somebody confirms it. */
async function confirm(sentence: RegExp): Promise<void> {
  await screen.findByText(sentence)
  screen.getByRole('button', { name: '知道了' }).click()
  await waitFor(() => expect(screen.queryByText(sentence)).toBeNull())
}

it('goes on with an answer, and not after a refusal', async () => {
  const { press, isDone } = refundDesk(answer, refusal)
  expect(await press({ said: '已退票' })).toEqual({ reply: { refundNo: 'R1' } })
  await screen.findByText('已退票')
  expect(await press()).toBeUndefined()
  await screen.findByText('不可退')
  expect(isDone).not.toHaveBeenCalled()
})

it('goes on without an answer when the record shows it, and takes the same once more for a new request', async () => {
  const { press, isDone, keys } = refundDesk(lostLine, answer)
  isDone.mockResolvedValueOnce(true)
  expect(await press()).toEqual({ reply: undefined })
  await press()
  expect(keys[1]).not.toBe(keys[0])
})

it('fetches the lost answer where a second time is impossible', async () => {
  const { press, isDone, keys } = refundDesk(lostLine, answer)
  isDone.mockResolvedValueOnce(true)
  expect(await press({ answersAgain: true })).toEqual({ reply: { refundNo: 'R1' } })
  expect(keys[1]).toBe(keys[0])
})

it('reads the record before it sends the same again', async () => {
  const { press, unsure, isDone, keys } = refundDesk(lostLine, answer)
  isDone.mockRejectedValueOnce(new ApiError({ code: NO_REPLY }))
  const first = press()
  await confirm(/结果也没有查到/)
  expect(await first).toBeUndefined()
  expect(unsure.value).toBe(true)

  isDone.mockResolvedValue(false)
  const second = press()
  await confirm(/目前没有查到/)
  expect(await second).toBeUndefined()
  expect([unsure.value, keys.length]).toEqual([false, 1])

  expect(await press()).toEqual({ reply: { refundNo: 'R1' } })
  expect(keys[1]).toBe(keys[0])
})

it('goes on when the service was still at work and ends while the notice is read', async () => {
  const { press, isDone, keys } = refundDesk(lostLine)
  isDone.mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  const done = press()
  await confirm(/目前没有查到/)
  expect(await done).toEqual({ reply: undefined })
  expect(keys).toHaveLength(1)
})

it('looks again only for what got no answer, not for what is chosen next', async () => {
  const { send, keys } = refundDesk(lostLine, answer)
  const order = ref('D1')
  const { once, unsure } = useOnce(() => order.value)
  const isDone = vi.fn<() => Promise<boolean>>().mockRejectedValueOnce(new ApiError({ code: NO_REPLY }))
  const press = () => once({ request: { orderNo: order.value }, send, isDone, failed: '退票失败' })
  const first = press()
  await confirm(/结果也没有查到/)
  await first
  expect(unsure.value).toBe(true)

  order.value = 'D2'
  expect(unsure.value).toBe(false)
  expect(await press()).toEqual({ reply: { refundNo: 'R1' } })
  order.value = 'D1'
  expect(unsure.value).toBe(true)
  isDone.mockResolvedValue(true)
  expect(await press()).toBeTruthy()
  expect([unsure.value, keys.length]).toEqual([false, 2])
})

describe('another amount after a refund that got no answer', () => {
  const other = { request: { ...REQUEST, amountCent: 1000 } }

  /** The first dialog was closed; the next one is for the same order. */
  async function reopen(about: string) {
    const desk = refundDesk(lostLine, answer)
    desk.isDone.mockResolvedValue(false)
    const first = desk.press({ about })
    await confirm(/目前没有查到/)
    await first
    const { once } = useOnce()
    const write = { ...other, about, send: desk.send, isDone: desk.isDone }
    const press = () => once({ ...write, said: '已退票', failed: '退票失败' })
    return { ...desk, press }
  }

  it('is not sent when the first one turns out to be done', async () => {
    const { press, isDone, keys } = await reopen('C1')
    isDone.mockResolvedValue(true)
    const done = press()
    await confirm(/已经生效，修改后的内容没有提交/)
    expect(await done).toMatchObject({ isOther: true })
    expect(keys).toHaveLength(1)
    expect(screen.queryByText('已退票')).toBeNull()
  })

  it.each([
    ['取消', 1],
    ['仍要提交', 2],
  ])('is sent only after a question, while nobody knows: %s', async (answer, sent) => {
    const { press, keys } = await reopen(`C2${answer}`)
    const done = press()
    await screen.findByText(/两次可能都会生效/)
    screen.getByRole('button', { name: answer }).click()
    await done
    expect(new Set(keys).size).toBe(sent)
  })
})

describe('a new record', () => {
  /** The service keeps a record at once or later; its answers are lost. */
  function list(kept: number) {
    const { keys, send } = refundDesk(lostLine, lostLine)
    const records = Array.from({ length: kept }, (_, id) => ({ id }))
    const reload = vi.fn<() => void>()
    /** Each time from a dialog of its own. */
    const press = (name: string, add = () => {}) =>
      useOnce().create({
        request: { name },
        send: (key) => send(key).finally(add),
        alike: async () => [...records],
        reload,
        failed: '保存失败',
      })
    return { press, reload, keys, keep: () => void records.push({ id: records.length }) }
  }

  it('is in when there is one more of its kind than before', async () => {
    const { press, keep, reload, keys } = list(1)
    expect(await press('成人票', keep)).toBeTruthy()
    expect([reload.mock.calls.length, keys.length]).toEqual([1, 1])
  })

  it('is found again by a later press, also when others came and went meanwhile', async () => {
    const records = [{ id: 1 }, { id: 2 }]
    const { send } = refundDesk(lostLine)
    let isReadable = true
    const press = () =>
      useOnce().create({
        request: { name: '学生票' },
        send: (key) => send(key).finally(() => (isReadable = false)),
        alike: async () => (isReadable ? [...records] : Promise.reject(new ApiError({ code: NO_REPLY }))),
        idField: 'id',
        reload: () => {},
        failed: '保存失败',
      })
    const first = press()
    await confirm(/结果也没有查到/)
    expect(await first).toBeUndefined()

    isReadable = true
    records.splice(0, 1, { id: 3 })
    expect(await press()).toEqual({ found: { id: 3 } })
  })

  it.each([
    ['是刚才提交的', true],
    ['取消', false],
  ])(
    'is sent although the list can’t be read, and its author tells it from another: %s',
    async (answer, isIn) => {
      const { send, keys } = refundDesk(lostLine)
      const alike = vi.fn(async () => [{ id: 7 }]).mockRejectedValueOnce(new ApiError({ code: NO_REPLY }))
      const request = { name: `团体票${answer}` }
      const done = useOnce().create({ request, send, alike, reload: () => {}, failed: '保存失败' })
      await screen.findByText(/查到 1 条与刚才填写的内容相同的记录/)
      screen.getByRole('button', { name: answer }).click()
      if (!isIn) await confirm(/目前没有查到/)
      expect(await done).toEqual(isIn ? { found: { id: 7 } } : undefined)
      expect(keys).toHaveLength(1)
    },
  )

  it('is not taken for one that was there before, also when the list comes late', async () => {
    const { send } = refundDesk(lostLine)
    const alike = vi.fn(async () => [{ id: 7 }])
    alike.mockReturnValueOnce(new Promise((resolve) => setTimeout(resolve, 2100, [{ id: 7 }])))
    const request = { name: '夜场票' }
    const done = useOnce().create({ request, send, alike, reload: () => {}, failed: '保存失败' })
    await confirm(/目前没有查到/)
    expect(await done).toBeUndefined()
  })

  it('is not made twice by a dialog that was closed without an answer and opened again', async () => {
    const { press, keep, reload, keys } = list(1)
    const first = press('儿童票')
    await confirm(/目前没有查到/)
    expect(await first).toBeUndefined()
    expect(reload).toHaveBeenCalledOnce()

    keep()
    expect(await press('儿童票')).toBeTruthy()
    expect(keys).toHaveLength(1)
  })

  it('is not taken for that of somebody else, who had signed out without an answer', async () => {
    const { send, keys } = refundDesk(lostLine, answer)
    let own: object[] = []
    const withdraw = (userId: number) =>
      useOnce().create({
        request: { amount: 1000 },
        about: `withdrawal of ${userId}`,
        send,
        alike: async () => own,
        reload: () => {},
        failed: '提现申请失败',
      })
    const first = withdraw(1)
    await confirm(/目前没有查到/)
    expect(await first).toBeUndefined()

    own = [{ id: 7 }]
    expect(await withdraw(2)).toEqual({ reply: { refundNo: 'R1' } })
    expect(keys[1]).not.toBe(keys[0])
  })
})
