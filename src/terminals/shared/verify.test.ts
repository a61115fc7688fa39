/*
 * These cases check when a "ticket already used" reply gets the hint that an earlier check went
 * unanswered. The API method is replaced by prepared replies, and one `verify` function is used
 * throughout a case because the list of unanswered checks lives in its closure. A fresh
 * `useVerify()` would have forgotten them.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { checkApi } from '@/core/api/checks'
import { ApiError } from '@/core/http'
import type { VerifyResult } from '@/core/records/checks'
import { useVerify } from './verify'

const USED: VerifyResult = {
  valid: false,
  lightColor: 'yellow',
  msg: '该票已入园',
  voiceText: '请勿重复入园',
}
const GREEN: VerifyResult = { valid: true, lightColor: 'green' }
const RED: VerifyResult = { valid: false, lightColor: 'red', msg: '该票已退款' }
const LOST = new ApiError({ code: -1 })
const REFUSED = new ApiError({ code: 500, refused: true })

afterEach(() => void vi.restoreAllMocks())

// Columns: title, replies to earlier checks of code A, the code checked last, its reply, and
// whether the hint is expected.
it.each<[string, Array<VerifyResult | ApiError>, string, VerifyResult, boolean]>([
  ['adds a hint to "already used" after a lost check', [LOST], 'A', USED, true],
  ['adds the hint again at the next scan', [LOST, USED], 'A', USED, true],
  ['adds no hint when the lost check was for another ticket', [LOST], 'B', USED, false],
  ['adds no hint when the visitor has entered since', [LOST, GREEN], 'A', USED, false],
  ['adds no hint when the service refused the earlier check', [REFUSED], 'A', USED, false],
  ['adds no hint for a refunded ticket', [LOST], 'A', RED, false],
])('verify %s', async (_, earlier, code, reply, hasHint) => {
  const service = vi.spyOn(checkApi, 'verify')
  const verify = useVerify()
  for (const response of earlier) {
    if (response instanceof ApiError) service.mockRejectedValueOnce(response)
    else service.mockResolvedValueOnce(response)
    // `verify` rethrows failures, which here are just part of the setup.
    await verify({ method: 'qrcode', qrcode: 'A' }).catch(() => {})
  }
  service.mockResolvedValueOnce(reply)
  // Sends the code as a ticket number although it was scanned as a QR code before: checks are
  // matched by code, whichever field holds it.
  const result = await verify({ method: 'ticketNo', ticketNo: code })
  if (hasHint) expect(result.msg).toMatch(/^该票已入园；本机 [\d:]+ 的核验没有收到答复/)
  else expect(result).toEqual(reply)
})

it('verify adds the hint also while the first check is still waiting for its response', async () => {
  // This promise never settles, so the first check stays in the list without having failed.
  const service = vi.spyOn(checkApi, 'verify').mockReturnValueOnce(new Promise(() => {}))
  const verify = useVerify()
  void verify({ method: 'qrcode', qrcode: 'A' })
  service.mockResolvedValueOnce(USED)
  expect((await verify({ method: 'qrcode', qrcode: 'A' })).voiceText).toBe('上次核验没有收到答复，请人工确认')
})
