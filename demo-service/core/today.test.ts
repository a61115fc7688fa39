/*
 * Runs the whole service under three machine time zones and checks that the dashboard and a new
 * booking use the park's date, at a moment when that differs from the UTC date.
 */
import { expect, it, vi } from 'vitest'
import type { DashboardSummary } from '@/core/records/reports'
import { passwordOf, signInTo } from '#testing'

it.each(['UTC', 'America/New_York', 'Asia/Shanghai'])(
  "uses the park's date on a machine in the time zone %s",
  async (zone) => {
    process.env.TZ = zone
    // Loading `world.ts` sets the process's time zone. Without the reset, later rounds would reuse
    // the loaded module, and the zone set above would stay in force.
    vi.resetModules()
    const { createDemoService } = await import('../index')
    const { createOrder, payOrder } = await import('../orders/ticketSales')

    // 07:30 in the park, but still the day before in UTC.
    const service = createDemoService({ password: passwordOf, now: () => Date.parse('2027-03-09T23:30:00Z') })
    const board = async (): Promise<DashboardSummary> => {
      const { token } = await signInTo(service, 'manager')
      const headers = { Authorization: `Bearer ${token}` }
      const reply = await service.fetch(new Request('http://localhost/api/v1/report/dashboard', { headers }))
      return (await reply.json()).data
    }
    const before = await board()
    expect(before.trend7d!.at(-1)).toMatchObject({ date: '2027-03-10' })

    const scope = service.world.tenant(1)
    const { orderNo } = createOrder(scope, { ticketTypeId: 3, qty: 2, channel: 'self_kiosk' }, null)
    expect(payOrder(scope, orderNo, 'wx')).toMatchObject({ bookDate: '2027-03-10' })
    // Compared with the earlier count, because seeded sales may already be on the board.
    expect((await board()).today!.qty).toBe(before.today!.qty! + 2)
  },
)
