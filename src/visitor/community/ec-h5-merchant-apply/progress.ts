import { ecMerchantApi } from '@/core/api/ec/merchants'
import { storageGet, storageSet } from '@/core/lib/storage'
import type { MerchantApplication } from '@/core/records/ec/merchants'

const NUMBER_KEY = 'ec_merchant_apply_no'

// Codes of `MERCHANT_STATUS`.
const WAITING = 0
export const APPROVED = 1
const REJECTED = 2
const INCOMPLETE = 3

/** Stores the number of the last application on this device, so that guests find it again. */
export function rememberNumber(applyNo: string): void {
  storageSet(NUMBER_KEY, applyNo)
}

export interface Progress {
  application: MerchantApplication
  /** Whether it belongs to the signed-in user. Other applications are shown without contact and account. */
  isOwn: boolean
}

const emptyProgress = (tip: string): Progress => ({ application: { applied: 0, tip }, isOwn: false })
export const NOT_FOUND = emptyProgress('还没有查询到入驻申请')
export const NOT_LOADED = emptyProgress('暂时查不到进度，请稍后再试')

export async function findByNumber(applyNo: string): Promise<Progress> {
  const application = await ecMerchantApi.applicationByNo(applyNo)
  return application ? { application, isOwn: false } : emptyProgress('单号不存在，请检查后重试')
}

/** The user's own application, or else the one whose number is stored on this device. */
export async function findProgress(isLogin: boolean): Promise<Progress> {
  // Guests have no own application, and the call would ask them to sign in.
  const application = isLogin ? await ecMerchantApi.myApplication() : undefined
  if (application?.applied === 1) return { application, isOwn: true }
  const applyNo = storageGet(NUMBER_KEY)
  const storedProgress = applyNo ? await findByNumber(applyNo) : NOT_FOUND
  return storedProgress.application.applied === 1 ? storedProgress : NOT_FOUND
}

export const STEPS = ['提交材料', '平台审核', '开通账号']

/** How many of the `STEPS` are finished. */
export function countFinishedSteps({ status, accountIssued }: MerchantApplication): number {
  if (status === WAITING) return 1
  if (status === APPROVED) return accountIssued === 1 ? 3 : 2
  return 0
}

/** Whether the applicant has to correct the application and submit it again. */
export const isReturned = ({ status }: MerchantApplication): boolean =>
  status === REJECTED || status === INCOMPLETE
