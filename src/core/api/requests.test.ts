/*
 * Checks what the API objects really send by replacing the browser's transport and recording each
 * request. Most calls go through a fake `fetch` that stores the last request in `sent`, which the
 * tests then compare with an expected method, path, query and body. Uploads with progress use
 * `XMLHttpRequest`, so they get a fake class of their own. Further tests cover request keys, file
 * downloads, a timeout and the renewal of a session during an upload.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { storageKeys, storageSet } from '@/core/lib/storage'
import type { EcOrderCreateRequest } from '@/core/records/ec/orders'
import type { CardIssueRequest } from '@/core/records/cards'
import type { DeviceSaveRequest } from '@/core/records/devices'
import type { RotaEntryWrite } from '@/core/records/rota'
import { userManageApi } from './staff'
import { cloudCenterApi } from './cloud'
import { llmApi } from './llm'
import { deviceApi } from './devices'
import { repairOrderApi } from './repairs'
import { uiBackgroundApi } from './backgrounds'
import type { TicketOrderCreateRequest } from '@/core/records/orders'
import { ecSkinApi } from './ec/appearance'
import { ecAppointmentApi } from './ec/appointments'
import { ecAiKbApi } from './ec/assistant'
import { ecComfortApi } from './ec/comfort'
import { ecAiNearbyApi } from './ec/nearby'
import { ecMerchantApi, ecMerchantOpsApi } from './ec/merchants'
import { ecOrderApi } from './ec/orders'
import { ecCouponApi } from './ec/visitors'
import { cardApi } from './cards'
import { checkApi } from './checks'
import { orderApi } from './orders'
import { teamBookingApi } from './teamBookings'
import { scenicApi, scenicProfileApi, weatherApi } from './scenic'
import { scheduleApi } from './rota'
import { shiftApi } from './shifts'
import { tenantNoticeApi } from './tenants'
import { channelApi } from './tickets'
import { stockApi } from './stock'

/**
 * Shared by the upload rows; the expected bodies refer to it by its name, `x.png`.
 */
const file = new File(['x'], 'x.png')
/**
 * Kept so that `afterEach` can put the real function back.
 */
const browserFetch = globalThis.fetch
/**
 * Holds the latest request alone: each fake `fetch` call overwrites it, so assertions must come
 * before the next call.
 */
let sent: { request: string; body: unknown; headers: Headers }

/**
 * Turns a form into a plain object that `toEqual` can compare, with files reduced to their names.
 * Form values are strings, so an opacity of 0 shows up as `'0'`; if a field occurs twice, the last
 * one wins.
 */
const fieldsOf = (form: FormData) =>
  Object.fromEntries([...form].map(([name, value]) => [name, value instanceof File ? value.name : value]))

beforeEach(() => {
  // Assigned directly, not through `vi.stubGlobal`, so `vi.unstubAllGlobals` does not undo it.
  globalThis.fetch = async (path, init = {}) => {
    const { method, body, headers } = init
    // The body is recorded in a readable form: forms through `fieldsOf`, JSON text parsed, and a
    // missing body left undefined. Without the `body &&` test, `JSON.parse` would be given the
    // text `undefined` and throw.
    sent = {
      request: `${method} ${path}`,
      body: body instanceof FormData ? fieldsOf(body) : body && JSON.parse(String(body)),
      headers: new Headers(headers),
    }
    // A new response for each call, because the body of a `Response` can be read just once.
    return new Response('{"code":0}')
  }
})

// Also undoes the fake clock and the `XMLHttpRequest` stub, which single tests install, so a test
// that fails halfway does not affect the next one.
afterEach(() => {
  globalThis.fetch = browserFetch
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

// Each row holds the request line, the call that must produce it and the expected body; a row
// without a body expects that none is sent. The line is compared as text, so the order and
// escaping of query parameters count: the tenant `a b` must arrive as `a%20b`. The rows also fix
// which empty values survive: `mine(0)` sends `status=0`, while `mine()` sends no status, and
// `current(0, 30)` drops both coordinates.
test.each<[request: string, call: () => Promise<unknown>, body?: unknown]>([
  // POST and PUT calls with query parameters
  ['POST /api/v1/stock/release/effect?id=7', () => stockApi.releaseEffect(7)],
  ['POST /api/v1/stock/alert/scan?date=2026-05-01', () => stockApi.alertScan({ date: '2026-05-01' })],
  ['POST /api/v1/cloud/llm/provider/3/toggle?enabled=0', () => llmApi.toggleProvider(3, 0)],
  ['POST /api/v1/channel/auth/3/status?status=1', () => channelApi.setStatus(3, 1), {}],
  ['PUT /api/v1/ec/coupon/template/3/status?status=1', () => ecCouponApi.templateStatus(3, 1)],
  ['POST /api/v1/ec/appointment/record/cancel?recordId=5', () => ecAppointmentApi.cancelRecord(5)],

  // Default values of arguments
  ['GET /api/v1/tenant/notice/list?limit=10', () => tenantNoticeApi.list()],
  ['GET /api/v1/ec/merchant/categories?onlyOnSale=true', () => ecMerchantApi.categories()],
  ['GET /api/v1/ec/merchant/category/list?onlyOnSale=false', () => ecMerchantApi.adminCategories()],
  ['POST /api/v1/ec/comfort/infer?refresh=true', () => ecComfortApi.infer()],
  ['POST /api/v1/ec/ai/nearby/run?force=false', () => ecAiNearbyApi.run()],
  ['POST /api/v1/shift/open', () => shiftApi.open(), {}],
  ['POST /api/v1/device/repair/4/cancel', () => repairOrderApi.cancel(4), {}],
  ['POST /api/v1/ec/order/E1/verify', () => ecOrderApi.verify('E1'), {}],
  ['POST /api/v1/team/booking/4/confirm', () => teamBookingApi.confirm(4, ''), { remark: null }],

  // Empty values: some are left out, others are sent
  ['GET /api/v1/cloud/upgrade/list?keyword=', () => cloudCenterApi.upgradeList('', '')],
  ['GET /api/v1/cloud/config/list', () => cloudCenterApi.platformConfigList('')],
  ['GET /api/v1/scenic/info', () => scenicApi.info()],
  ['GET /api/v1/scenic/profile/gates', () => scenicProfileApi.gates()],
  ['GET /api/v1/scenic/profile/gates?scenicId=2', () => scenicProfileApi.gates(2)],
  ['GET /api/v1/ec/coupon/mine', () => ecCouponApi.mine()],
  ['GET /api/v1/ec/coupon/mine?status=0', () => ecCouponApi.mine(0)],
  ['GET /api/v1/weather/current?lng=120.1&lat=30', () => weatherApi.current('120.1', 30)],
  ['GET /api/v1/weather/current', () => weatherApi.current(0, 30)],
  ['GET /api/v1/weather/current', () => weatherApi.current('east', 30)],

  // With an id, a record is changed; without one, it is created
  ['PUT /api/v1/schedule/9', () => scheduleApi.save({ id: 9 } as RotaEntryWrite), { id: 9 }],
  ['POST /api/v1/schedule', () => scheduleApi.save({ id: 0 } as RotaEntryWrite), { id: 0 }],
  ['PUT /api/v1/device/9', () => deviceApi.save({ id: 9 } as DeviceSaveRequest), { id: 9 }],
  ['POST /api/v1/device', () => deviceApi.save({ id: '' } as DeviceSaveRequest), { id: '' }],

  // Uploads
  ['POST /api/v1/user/manage/manual/upload', () => userManageApi.manualUpload(file), { file: 'x.png' }],
  [
    'POST /api/v1/user/manage/manual/upload?tenantId=a%20b',
    () => userManageApi.manualUpload(file, 'a b'),
    { file: 'x.png' },
  ],
  [
    'POST /api/v1/ui/bg/upload',
    () => uiBackgroundApi.upload('kiosk', file, 0),
    { file: 'x.png', surface: 'kiosk', opacity: '0' },
  ],
  [
    'POST /api/v1/ui/bg/upload',
    () => uiBackgroundApi.upload('kiosk', file),
    { file: 'x.png', surface: 'kiosk' },
  ],
  [
    'POST /api/v1/ec/merchant/ops/upload',
    () => ecMerchantOpsApi.uploadImage(file),
    { file: 'x.png', bizType: 'ec-merchant' },
  ],
  [
    'POST /api/v1/ec/skin/admin/upload',
    () => ecSkinApi.upload({ name: '春', remark: '', cover: file, bg: null }),
    { name: '春', cover: 'x.png' },
  ],
  [
    'POST /api/v1/ec/ai/persona/upload',
    () => ecAiKbApi.uploadPersona({ personaName: '小景', avatarType: '', tags: '', image: file }),
    { personaName: '小景', avatarType: 'SVG', image: 'x.png' },
  ],
  [
    'POST /api/v1/ec/ai/knowledge/feed/video',
    () => ecAiKbApi.feedVideo(file, { title: '', durationSec: 0 }),
    { file: 'x.png', durationSec: '0' },
  ],
])('the call sends %s', async (request, call, body) => {
  await call()
  expect(sent.request).toBe(request)
  expect(sent.body).toEqual(body)
})

// Orders and cards use one header name and shop orders another, so the name is part of each row.
test.each([
  ['Idempotency-Key', (key?: string) => orderApi.create({} as TicketOrderCreateRequest, key)],
  ['Idempotency-Key', (key?: string) => cardApi.issue({} as CardIssueRequest, key)],
  ['X-Request-Id', (key?: string) => ecOrderApi.create({} as EcOrderCreateRequest, key)],
])('the request key is sent as %s, if there is one', async (header, create) => {
  await create('k-1')
  expect(sent.headers.get(header)).toBe('k-1')
  // The second call overwrites `sent`, so the next assertion sees the headers of the request
  // without a key.
  await create()
  expect(sent.headers.has(header)).toBe(false)
})

// The fake reply is valid JSON with a `code`, which other calls would unwrap; here the same text
// must come back untouched as the content of the file.
test('qrcodeBlob returns a file, even if its content looks like a normal response', async () => {
  const picture = await checkApi.qrcodeBlob('TP1.x')
  expect(sent.request).toBe('GET /api/v1/check/qrcode?content=TP1.x&size=320')
  expect(await picture.text()).toBe('{"code":0}')
})

// The fake clock must be installed before the call, or the timeout would be set on the real one.
test('contractUpload times out after one minute', async () => {
  vi.useFakeTimers()
  // Never answers; the promise rejects when the request's signal is aborted, so the timeout is the
  // one way for this call to end.
  globalThis.fetch = (_path, init) =>
    new Promise((_resolve, reject) => init?.signal?.addEventListener('abort', reject))
  const failed = vi.fn()
  // Not awaited, because the call cannot settle until the clock is moved below. Attaching `failed`
  // at once also prevents an unhandled rejection.
  cloudCenterApi.contractUpload(file, 5).catch(failed)
  // Checks both sides of the limit: nothing has failed at 59,000 ms, and another 1,000 ms reaches
  // 60,000. The async variant lets promise callbacks run, so that `failed` is called before the
  // assertion.
  await vi.advanceTimersByTimeAsync(59_000)
  expect(failed).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1_000)
  expect(failed).toHaveBeenCalledWith(expect.objectContaining({ msg: '请求超时，请稍后重试' }))
})

/** Replaces `XMLHttpRequest`: each upload reports that half of it is sent, then gets the next of `replies`. */
function mockUploads(...replies: string[]) {
  // Returned to the test while still empty and filled by `send`, so it lists the uploads in the
  // order they were made.
  const uploads: Array<{ request: string; token?: string; body: FormData }> = []
  class Upload {
    upload: { onprogress?: (progress: object) => void } = {}
    onload?: () => void
    /**
     * Stays 200 for every reply, so success or failure is told by the `code` in the body.
     */
    status = 200
    responseText = ''
    request = ''
    token?: string
    open(method: string, path: string) {
      this.request = `${method} ${path}`
    }
    setRequestHeader(name: string, value: string) {
      // The name is compared in lower case, since header names are not case-sensitive.
      if (name.toLowerCase() === 'authorization') this.token = value
    }
    /**
     * Runs to the end synchronously, so `onprogress` and `onload` must be set before `send` is
     * called. The reply is stored before `onload` fires, because the handler reads it from there.
     */
    send(body: FormData) {
      uploads.push({ request: this.request, token: this.token, body })
      this.upload.onprogress?.({ loaded: 1, total: 2 })
      // Takes the replies in order; a test must supply one for each upload, including a repeated
      // one.
      this.responseText = replies.shift()!
      this.onload?.()
    }
  }
  vi.stubGlobal('XMLHttpRequest', Upload)
  return uploads
}

test('an upload with progress renews the session and throws errors like any other call', async () => {
  // This token has to be in place before the upload, as the first request is expected to carry
  // `Bearer old`.
  storageSet(storageKeys.access, 'old')
  storageSet(storageKeys.refresh, 'refresh')
  // The uploads bypass `fetch` here, so this answers the request that renews the session and
  // supplies the token `new`.
  globalThis.fetch = async () => new Response('{"code":0,"data":{"token":"new"}}')
  // Code 2001 answers the first attempt and leads to a renewal, 200 answers the repeated attempt,
  // and 7 answers the separate upload at the end.
  const uploads = mockUploads(
    '{"code":2001}',
    '{"code":200,"data":{"tip":"好"}}',
    '{"code":7,"message":"太大"}',
  )
  const onProgress = vi.fn()

  expect(await ecSkinApi.upload({ name: '春', cover: file }, onProgress)).toEqual({ tip: '好' })
  expect(onProgress).toHaveBeenCalledWith({ loaded: 1, total: 2 })
  // Two entries prove that the upload was repeated once, and that the second attempt used the
  // renewed token.
  expect(uploads.map(({ token }) => token)).toEqual(['Bearer old', 'Bearer new'])
  expect(uploads[1]!.request).toBe('POST /api/v1/ec/skin/admin/upload')
  // The repeated request must carry the whole form again, not an empty body.
  expect(fieldsOf(uploads[1]!.body)).toEqual({ name: '春', cover: 'x.png' })

  // Code 7 must reject with the server's message in `msg`, although the HTTP status is 200.
  await expect(ecSkinApi.upload({ cover: file }, onProgress)).rejects.toMatchObject({
    name: 'EcApiError',
    code: 7,
    msg: '太大',
  })
})
