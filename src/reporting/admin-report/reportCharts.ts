import type { TicketTypeShare } from '@/core/records/reports'
import type { ChartOption } from '@/core/ui/charts'

export const structureChart = (types: TicketTypeShare[]): ChartOption => ({
  legend: { top: 'auto', bottom: 0, type: 'scroll' },
  tooltip: { trigger: 'item', formatter: '{b}\n{c} 张（{d}%）' },
  series: {
    type: 'pie',
    radius: ['40%', '62%'],
    center: ['50%', '45%'],
    label: { formatter: '{b}\n{d}%' },
    data: types.map(({ ticketTypeName, qty }) => ({ name: ticketTypeName, value: qty })),
  },
})
