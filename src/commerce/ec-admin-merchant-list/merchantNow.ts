import { ecMerchantApi } from '@/core/api/ec/merchants'
import { everyRow } from '@/core/lib/paging'
import type { Merchant } from '@/core/records/ec/merchants'

/** The record as it is now. It is looked for among all of them, for it may have been given another name. */
export async function merchantNow({ merchantId }: Merchant): Promise<Merchant | undefined> {
  const all = await everyRow((page) => ecMerchantApi.managePage({ page, size: 100 }))
  return all.find((one) => one.merchantId === merchantId)
}
