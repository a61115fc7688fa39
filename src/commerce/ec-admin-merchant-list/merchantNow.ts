import { ecMerchantApi } from '@/core/api/ec/merchants'
import { findRow } from '@/core/lib/paging'
import type { Merchant } from '@/core/records/ec/merchants'

/** The record as it is now. It is looked for among all of them, for it may have been given another name. */
export const merchantNow = ({ merchantId }: Merchant): Promise<Merchant | undefined> =>
  findRow(
    (page) => ecMerchantApi.managePage({ page, size: 100 }),
    (one) => one.merchantId === merchantId,
  )
