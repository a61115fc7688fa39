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

it.each<[string, Array<VerifyResult | ApiError>, string, VerifyResult, boolean]>([
  ['the lost check may be the entry', [LOST], 'A', USED, true],
  ['and still may when it is read once more', [LOST, USED], 'A', USED, true],
  ['another visitor’s ticket was used', [LOST], 'B', USED, false],
  ['they were let in since', [LOST, GREEN], 'A', USED, false],
  ['the service refused to check', [REFUSED], 'A', USED, false],
  ['a refund has nothing to do with it', [LOST], 'A', RED, false],
])('%s', async (_, earlier, code, reply, isExplained) => {
  const service = vi.spyOn(checkApi, 'verify')
  const verify = useVerify()
  for (const answer of earlier) {
    if (answer instanceof ApiError) service.mockRejectedValueOnce(answer)
    else service.mockResolvedValueOnce(answer)
    await verify({ method: 'qrcode', qrcode: 'A' }).catch(() => {})
  }
  service.mockResolvedValueOnce(reply)
  const result = await verify({ method: 'ticketNo', ticketNo: code })
  if (isExplained) expect(result.msg).toMatch(/^该票已入园；本机 [\d:]+ 的核验没有收到答复/)
  else expect(result).toEqual(reply)
})

it('explains a second check also while the first one still waits for its answer', async () => {
  const service = vi.spyOn(checkApi, 'verify').mockReturnValueOnce(new Promise(() => {}))
  const verify = useVerify()
  void verify({ method: 'qrcode', qrcode: 'A' })
  service.mockResolvedValueOnce(USED)
  expect((await verify({ method: 'qrcode', qrcode: 'A' })).voiceText).toBe('上次核验没有收到答复，请人工确认')
})
