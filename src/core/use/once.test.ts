/*
 * Sends requests against a queue of prepared replies, and checks what the user is told, how often
 * a request leaves and under which key. A rejected `fetch` plays the lost response, and a mocked
 * read of the record decides what happens next. Where a notice or question appears, the test
 * starts the submission, answers on the screen, and only then awaits the result; awaiting it first
 * would block. Requests without a response are remembered outside `useOnce()`, so a second
 * `useOnce()` can stand for a dialog that is opened again.
 */
import { describe, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { screen, waitFor } from '#testing'
import { ApiError, http } from '@/core/http'
import { NO_REPLY } from '@/core/http/errors'
import { useOnce } from './once'

const REQUEST = { orderNo: 'C1', amountCent: 2000 }
const noConnection = () => Promise.reject(new TypeError('no connection'))
const refusal = async () => Response.json({ code: 3105, msg: '不可退' })
const success = async () => Response.json({ code: 0, data: { refundNo: 'R1' } })

/** Sends refunds through the real HTTP client, which gets these replies. `isDone` stands for the record. */
function refundDesk(...replies: Array<() => Promise<Response>>) {
  // Gets one entry per `fetch`, so its length is the number of requests sent.
  const keys: Array<string | null> = []
  vi.stubGlobal('fetch', async (_path: string, { headers }: RequestInit) => {
    keys.push(new Headers(headers).get('Idempotency-Key'))
    // Each request uses up one reply. A request too many rejects with a TypeError, as
    // `noConnection` does, so the length of `keys` is what tells them apart.
    return replies.shift()!()
  })
  const { once, isResultUnknown } = useOnce()
  const isDone = vi.fn<() => Promise<boolean>>()
  const send = (key: string) => http.post('/api/v1/refund', REQUEST, { headers: { 'Idempotency-Key': key } })
  const submit = (more = {}) => once({ request: REQUEST, send, isDone, failed: '退票失败', ...more })
  return { submit, send, isResultUnknown, isDone, keys }
}

/** Waits for a notice, and closes it with its button. */
async function confirm(sentence: RegExp): Promise<void> {
  await screen.findByText(sentence)
  screen.getByRole('button', { name: '知道了' }).click()
  // Waits until the notice is gone, so that a later search for the same sentence can't find this
  // one.
  await waitFor(() => expect(screen.queryByText(sentence)).toBeNull())
}

it('a request returns its reply and shows a message, but returns nothing after a refusal', async () => {
  const { submit, isDone } = refundDesk(success, refusal)
  expect(await submit({ successMessage: '已退票' })).toEqual({ reply: { refundNo: 'R1' } })
  await screen.findByText('已退票')
  expect(await submit()).toBeUndefined()
  await screen.findByText('不可退')
  // A refusal is an answer too, so there was no reason to read the record.
  expect(isDone).not.toHaveBeenCalled()
})

it('a request without a response is done if the record shows it; the same request then gets a new key', async () => {
  const { submit, isDone, keys } = refundDesk(noConnection, success)
  isDone.mockResolvedValueOnce(true)
  expect(await submit()).toEqual({ reply: undefined })
  // `finish` has removed the key and the remembered request, so equal content now counts as a new
  // refund and is sent without reading the record first.
  await submit()
  expect(keys[1]).not.toBe(keys[0])
})

it('a lost response is fetched again under the same key with `isIdempotent`', async () => {
  const { submit, isDone, keys } = refundDesk(noConnection, success)
  isDone.mockResolvedValueOnce(true)
  expect(await submit({ isIdempotent: true })).toEqual({ reply: { refundNo: 'R1' } })
  // `finish` sends again before it clears the key; in the other order this request would get a new
  // key and could refund twice.
  expect(keys[1]).toBe(keys[0])
})

it('a request without a response is sent again only after the record was read', async () => {
  const { submit, isResultUnknown, isDone, keys } = refundDesk(noConnection, success)
  isDone.mockRejectedValueOnce(new ApiError({ code: NO_REPLY }))
  const first = submit()
  await confirm(/结果也没有查到/)
  expect(await first).toBeUndefined()
  expect(isResultUnknown.value).toBe(true)

  isDone.mockResolvedValue(false)
  // The result was unreadable before, so this click only reads: once before the notice and once
  // after it. Both reads find nothing, and still nothing is sent.
  const second = submit()
  await confirm(/目前没有查到/)
  expect(await second).toBeUndefined()
  expect([isResultUnknown.value, keys.length]).toEqual([false, 1])

  // Now the record is readable, so one read without a result is enough to send the same content
  // again, under its old key.
  expect(await submit()).toEqual({ reply: { refundNo: 'R1' } })
  expect(keys[1]).toBe(keys[0])
})

it('a different request is sent without a question after the repeated one was refused', async () => {
  const { submit, isDone, keys } = refundDesk(noConnection, refusal, success)
  isDone.mockResolvedValue(false)
  const first = submit()
  await confirm(/目前没有查到/)
  await first
  expect(await submit()).toBeUndefined()
  // The refusal has ended the uncertainty about the first refund. If it were still remembered, a
  // question would come up here and `keys` would stay at 2.
  void submit({ request: { ...REQUEST, amountCent: 1000 } })
  await waitFor(() => expect(keys).toHaveLength(3))
})

it('a request is done if the service finishes it while the user reads the notice', async () => {
  const { submit, isDone, keys } = refundDesk(noConnection)
  // The first value is read before the notice and the second after it is closed.
  isDone.mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  const done = submit()
  await confirm(/目前没有查到/)
  expect(await done).toEqual({ reply: undefined })
  expect(keys).toHaveLength(1)
})

it('`isResultUnknown` is true only for the order whose request got no response, not for the next one', async () => {
  const { send, keys } = refundDesk(noConnection, success)
  const order = ref('D1')
  const { once, isResultUnknown } = useOnce(() => order.value)
  const isDone = vi.fn<() => Promise<boolean>>().mockRejectedValueOnce(new ApiError({ code: NO_REPLY }))
  const submit = () => once({ request: { orderNo: order.value }, send, isDone, failed: '退票失败' })
  const first = submit()
  await confirm(/结果也没有查到/)
  await first
  expect(isResultUnknown.value).toBe(true)

  // D2 has no remembered request, so it is sent directly. The entry for D1 stays under its own
  // `about`.
  order.value = 'D2'
  expect(isResultUnknown.value).toBe(false)
  expect(await submit()).toEqual({ reply: { refundNo: 'R1' } })
  order.value = 'D1'
  expect(isResultUnknown.value).toBe(true)
  // Back at D1, the click only reads the record, so `keys` stays at 2.
  isDone.mockResolvedValue(true)
  expect(await submit()).toBeTruthy()
  expect([isResultUnknown.value, keys.length]).toEqual([false, 2])
})

describe('a different amount after a refund without a response', () => {
  const other = { request: { ...REQUEST, amountCent: 1000 } }

  /** Sends a refund without a response, then opens another dialog for the same order. */
  async function reopen(about: string) {
    const desk = refundDesk(noConnection, success)
    desk.isDone.mockResolvedValue(false)
    const first = desk.submit({ about })
    await confirm(/目前没有查到/)
    await first
    // Only the shared `about` connects this dialog with the first one. Without it, a different
    // amount would have another request id, and the first refund would not be checked.
    const { once } = useOnce()
    const write = { ...other, about, send: desk.send, isDone: desk.isDone }
    const submit = () => once({ ...write, successMessage: '已退票', failed: '退票失败' })
    return { ...desk, submit }
  }

  it('is not sent when the first refund turns out to be done', async () => {
    const { submit, isDone, keys } = await reopen('C1')
    isDone.mockResolvedValue(true)
    const done = submit()
    await confirm(/已经生效，修改后的内容没有提交/)
    expect(await done).toMatchObject({ isEarlierRequest: true })
    expect(keys).toHaveLength(1)
    // `isEarlierRequest` holds the success message back, because the amount entered last was not
    // refunded.
    expect(screen.queryByText('已退票')).toBeNull()
  })

  it.each([
    ['取消', 1],
    ['仍要提交', 2],
  ])('is sent only if the user agrees, while the first refund is uncertain: %s', async (answer, sent) => {
    // After "取消" the first refund stays remembered, so each run needs an `about` of its own.
    const { submit, keys } = await reopen(`C2${answer}`)
    const done = submit()
    await screen.findByText(/两次可能都会生效/)
    screen.getByRole('button', { name: answer }).click()
    await done
    expect(new Set(keys).size).toBe(sent)
  })
})

describe('a new record', () => {
  /** A list whose service never responds. It saves a record by `add`, or later by `saveLate`. */
  function list(existing: number) {
    const { keys, send } = refundDesk(noConnection, noConnection)
    const records = Array.from({ length: existing }, (_, id) => ({ id }))
    const reload = vi.fn<() => void>()
    /** Each call stands for a new dialog. */
    const submit = (name: string, add = () => {}) =>
      useOnce().create({
        request: { name },
        // Runs after the request has failed but before `once` learns of it, so the read that
        // follows finds the record.
        send: (key) => send(key).finally(add),
        // Returns a copy. With the array itself, the list read before the request would grow along
        // with `records`, and no new record would ever be noticed.
        findSimilar: async () => [...records],
        reload,
        failed: '保存失败',
      })
    const saveLate = () => {
      records.push({ id: records.length })
    }
    return { submit, reload, keys, saveLate }
  }

  it('is saved when there is one more similar record than before', async () => {
    const { submit, saveLate, reload, keys } = list(1)
    expect(await submit('成人票', saveLate)).toBeTruthy()
    expect([reload.mock.calls.length, keys.length]).toEqual([1, 1])
  })

  it('is found by a later click, also when other records were added and deleted meanwhile', async () => {
    const records = [{ id: 1 }, { id: 2 }]
    const { send } = refundDesk(noConnection)
    let isReadable = true
    const submit = () =>
      useOnce().create({
        request: { name: '学生票' },
        send: (key) => send(key).finally(() => (isReadable = false)),
        findSimilar: async () =>
          isReadable ? [...records] : Promise.reject(new ApiError({ code: NO_REPLY })),
        idField: 'id',
        reload: () => {},
        failed: '保存失败',
      })
    const first = submit()
    await confirm(/结果也没有查到/)
    expect(await first).toBeUndefined()

    isReadable = true
    // One record goes and one comes, so both lists have two rows and their lengths show nothing.
    // The first click's `isDone` is still remembered with ids 1 and 2, so it finds 3.
    records.splice(0, 1, { id: 3 })
    expect(await submit()).toEqual({ found: { id: 3 } })
  })

  it.each([
    ['是刚才提交的', true],
    ['取消', false],
  ])(
    'is sent although the list can’t be read, and the user is asked whether a similar record is the new one: %s',
    async (answer, isSaved) => {
      const { send, keys } = refundDesk(noConnection)
      const findSimilar = vi
        .fn(async () => [{ id: 7 }])
        .mockRejectedValueOnce(new ApiError({ code: NO_REPLY }))
      // The name differs in each run, because the request stays remembered after "取消" and the next
      // run would continue it.
      const request = { name: `团体票${answer}` }
      const done = useOnce().create({ request, send, findSimilar, reload: () => {}, failed: '保存失败' })
      await screen.findByText(/查到 1 条与刚才填写的内容相同的记录/)
      screen.getByRole('button', { name: answer }).click()
      // After "取消" the list just read becomes the one to compare with. The second read then finds
      // 1 record against 1, and doesn't ask again.
      if (!isSaved) await confirm(/目前没有查到/)
      expect(await done).toEqual(isSaved ? { found: { id: 7 } } : undefined)
      expect(keys).toHaveLength(1)
    },
  )

  it('is not confused with an earlier record, even when the list takes long to load', async () => {
    const { send } = refundDesk(noConnection)
    const findSimilar = vi.fn(async () => [{ id: 7 }])
    // Slightly longer than the 2000 ms that a new record waits, so the request leaves first.
    // `isDone` then waits for this late list and compares 1 with 1, so the user isn't asked about
    // the old record.
    findSimilar.mockReturnValueOnce(new Promise((resolve) => setTimeout(resolve, 2100, [{ id: 7 }])))
    const request = { name: '夜场票' }
    const done = useOnce().create({ request, send, findSimilar, reload: () => {}, failed: '保存失败' })
    await confirm(/目前没有查到/)
    expect(await done).toBeUndefined()
  })

  it('is not created twice by a dialog that is opened again after a request without a response', async () => {
    const { submit, saveLate, reload, keys } = list(1)
    const first = submit('儿童票')
    await confirm(/目前没有查到/)
    expect(await first).toBeUndefined()
    expect(reload).toHaveBeenCalledOnce()

    saveLate()
    // This dialog's own first read already has 2 records, and would see no increase. It takes over
    // the earlier request, whose `isDone` still compares with 1 record.
    expect(await submit('儿童票')).toBeTruthy()
    expect(keys).toHaveLength(1)
  })

  it('is not confused with an equal record of the previous user', async () => {
    const { send, keys } = refundDesk(noConnection, success)
    let withdrawals: object[] = []
    const withdraw = (userId: number) =>
      useOnce().create({
        request: { amount: 1000 },
        about: `withdrawal of ${userId}`,
        send,
        findSimilar: async () => withdrawals,
        reload: () => {},
        failed: '提现申请失败',
      })
    const first = withdraw(1)
    await confirm(/目前没有查到/)
    expect(await first).toBeUndefined()

    // This record belongs to the second user. If `about` were the same for both, the first request
    // would be taken over, 1 record against 0 would count as its success, and the second
    // withdrawal would not be sent.
    withdrawals = [{ id: 7 }]
    expect(await withdraw(2)).toEqual({ reply: { refundNo: 'R1' } })
    expect(keys[1]).not.toBe(keys[0])
  })
})
