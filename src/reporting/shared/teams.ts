import { teamBookingApi } from '@/core/api/teamBookings'
import type { Page, PageQuery } from '@/core/records/common'
import {
  TEAM_BOOKING_STATUS,
  type TeamBookingDetail,
  type TeamBookingRecord,
} from '@/core/records/teamBookings'
import { confirmed } from '@/core/ui/actions'
import { tagsOf } from '@/core/ui/statusTable'
import { useOnce } from '@/core/use/once'
import { usePagedList } from '@/core/use/pagedList'
import { useOpened } from './opened'

export const TEAM_TAGS = tagsOf(TEAM_BOOKING_STATUS, {
  PENDING: 'warning',
  CONFIRMED: 'success',
  REJECTED: 'danger',
  CANCELLED: 'info',
  DONE: 'primary',
})

/** The agency and the office may both call a group off until it has entered. */
export const isCancellable = ({ status }: TeamBookingRecord): boolean =>
  status === 'PENDING' || status === 'CONFIRMED'

/** A list of group bookings with their details, for the agency and for the office. */
export function useTeams(load: (paging: PageQuery) => Promise<Page<TeamBookingRecord>>) {
  const list = usePagedList(load)
  const { opened: shown, open, close, dropLate } = useOpened<TeamBookingDetail>()
  const { once } = useOnce()

  const view = ({ id }: TeamBookingRecord) => open(() => teamBookingApi.detail(id))

  /** After every try to change a group: a refusal, too, means that it isn't as it was shown. */
  function refresh(): void {
    close()
    void list.reload()
  }

  async function cancel({ id }: TeamBookingRecord): Promise<void> {
    dropLate()
    const question = '确认取消该预约？已确认的预约将释放库存与授信。'
    if (!(await confirmed(question, { title: '取消确认', cancelButtonText: '返回' }))) return
    await once({
      request: { cancelled: id },
      about: `team ${id}`,
      send: () => teamBookingApi.cancel(id),
      isDone: async () => (await teamBookingApi.detail(id)).status === 'CANCELLED',
      said: '已取消',
      failed: '取消失败',
    })
    refresh()
  }

  return { ...list, shown, view, close, dropLate, refresh, cancel }
}
