import { ecDistributionApi } from '@/core/api/ec/orders'
import { findRow } from '@/core/lib/paging'
import type { Distributor } from '@/core/records/ec/distribution'

/** Loads the current record, whichever page of the list it is on. */
export const loadCurrentDistributor = ({ id }: Distributor): Promise<Distributor | undefined> =>
  findRow(
    (page) => ecDistributionApi.list({ page, size: 100 }),
    (one) => one.id === id,
  )
