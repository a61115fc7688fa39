import { ecGuideApi } from '@/core/api/ec/guide'
import { loadAllRows } from '@/core/lib/paging'

/**
 * All points with exactly one of these names. The service also finds parts of names and addresses, hundreds of them
 * for "卫生间", so every page is searched.
 */
export async function findPointsByName(names: string[]) {
  const keyword = names.length === 1 ? names[0] : undefined
  const candidates = await loadAllRows((page) => ecGuideApi.adminPois({ page, size: 500, keyword }))
  return candidates.filter(({ name }) => !!name && names.includes(name))
}
