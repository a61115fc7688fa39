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
import { useOpenedDetails } from './openedDetails'

export const TEAM_TAGS = tagsOf(TEAM_BOOKING_STATUS, {
  PENDING: 'warning',
  CONFIRMED: 'success',
  REJECTED: 'danger',
  CANCELLED: 'info',
  DONE: 'primary',
})

/** Both the agency and the park can cancel a group until it has entered. */
export const isCancellable = ({ status }: TeamBookingRecord): boolean =>
  status === 'PENDING' || status === 'CONFIRMED'

/** List of group bookings with their details, for agencies and for the park. */
export function useTeams(load: (paging: PageQuery) => Promise<Page<TeamBookingRecord>>) {
  const list = usePagedList(load)
  const { opened: openedTeam, open, close, cancelOpening } = useOpenedDetails<TeamBookingDetail>()
  const { once } = useOnce()

  const view = ({ id }: TeamBookingRecord) => open(() => teamBookingApi.detail(id))

  /** Called after every attempt to change a group. A refusal also means that the data on the screen is outdated. */
  function refresh(): void {
    close()
    void list.reload()
  }

  async function cancel({ id }: TeamBookingRecord): Promise<void> {
    cancelOpening()
    const question = '确认取消该预约？已确认的预约将释放库存与授信。'
    if (!(await confirmed(question, { title: '取消确认', cancelButtonText: '返回' }))) return
    await once({
      request: { cancelled: id },
      about: `team ${id}`,
      send: () => teamBookingApi.cancel(id),
      isDone: async () => (await teamBookingApi.detail(id)).status === 'CANCELLED',
      successMessage: '已取消',
      failed: '取消失败',
    })
    refresh()
  }

  return { ...list, openedTeam, view, close, cancelOpening, refresh, cancel }
}
