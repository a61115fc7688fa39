import { ecMerchantApi } from '@/core/api/ec/merchants'
import { storageGet, storageSet } from '@/core/lib/storage'
import type { MerchantApplication } from '@/core/records/ec/merchants'

const NUMBER_KEY = 'ec_merchant_apply_no'

/** The last application of this device, which may have been a guest's. */
export const rememberNumber = (applyNo: string) => void storageSet(NUMBER_KEY, applyNo)

export interface Progress {
  application: MerchantApplication
  /** Filed under the visitor's account; one found by its number shows neither contact nor account. */
  own: boolean
}

const nothing = (tip: string): Progress => ({ application: { applied: 0, tip }, own: false })
export const NOT_FOUND = nothing('还没有查询到入驻申请')
export const NOT_LOADED = nothing('暂时查不到进度，请稍后再试')

export async function findByNumber(applyNo: string): Promise<Progress> {
  const application = await ecMerchantApi.applicationByNo(applyNo)
  return application ? { application, own: false } : nothing('单号不存在，请检查后重试')
}

/** The account's own application, else the one whose number this device knows. */
export async function findProgress(isLogin: boolean): Promise<Progress> {
  // A guest has none, and would only be asked to sign in.
  const application = isLogin ? await ecMerchantApi.myApplication() : undefined
  if (application?.applied === 1) return { application, own: true }
  const applyNo = storageGet(NUMBER_KEY)
  const found = applyNo ? await findByNumber(applyNo) : NOT_FOUND
  return found.application.applied === 1 ? found : NOT_FOUND
}

export const STEPS = ['提交材料', '平台审核', '开通账号']

/** How many of them are done. */
export function stepsDone({ status, accountIssued }: MerchantApplication): number {
  if (status === 0) return 1
  if (status === 1) return accountIssued === 1 ? 3 : 2
  return 0
}

/** The platform wants it anew. */
export const isReturned = ({ status }: MerchantApplication): boolean => status === 2 || status === 3
