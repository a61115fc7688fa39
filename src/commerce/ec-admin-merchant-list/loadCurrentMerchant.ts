import { ecMerchantApi } from '@/core/api/ec/merchants'
import { findRow } from '@/core/lib/paging'
import type { Merchant } from '@/core/records/ec/merchants'

/** Loads the current record. Searches all merchants, because the name may have changed. */
export const loadCurrentMerchant = ({ merchantId }: Merchant): Promise<Merchant | undefined> =>
  findRow(
    (page) => ecMerchantApi.managePage({ page, size: 100 }),
    (one) => one.merchantId === merchantId,
  )
