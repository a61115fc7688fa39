import { ecGuideApi } from '@/core/api/ec/guide'
import { everyRow } from '@/core/lib/paging'

/**
 * Every point with one of these names. A search finds parts of names and addresses as well, hundreds of them
 * for "卫生间": what somebody looks for may stand on a later page.
 */
export async function pointsNamed(names: string[]) {
  const keyword = names.length === 1 ? names[0] : undefined
  const found = await everyRow((page) => ecGuideApi.adminPois({ page, size: 500, keyword }))
  return found.filter(({ name }) => !!name && names.includes(name))
}
