import { http } from '@/core/http'
import type { VerifyRequest, VerifyResult } from '@/core/records/checks'

export const checkApi = {
  verify: (body: VerifyRequest) => http.post<VerifyResult>('/api/v1/check/verify', body),
  records: (query?: object) => http.get<unknown>('/api/v1/check/records', query),
  report: (body: object) => http.post<unknown>('/api/v1/check/report', body),
  qrcodeBlob: (content: string, size = 320) =>
    http.get<Blob>('/api/v1/check/qrcode', { content, size }, { responseType: 'blob' }),
}
