import { ecDistributionApi } from '@/core/api/ec/orders'
import { findRow } from '@/core/lib/paging'
import type { Distributor } from '@/core/records/ec/distribution'

/** As the service has it now, wherever the list stands. */
export const distributorNow = ({ id }: Distributor): Promise<Distributor | undefined> =>
  findRow(
    (page) => ecDistributionApi.list({ page, size: 100 }),
    (one) => one.id === id,
  )
