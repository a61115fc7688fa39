import { CircleCheck, Goods, List, Money, RefreshLeft, Van } from '@element-plus/icons-vue'
import { formatThousands, yuanOrZero } from '@/core/lib/money'
import type { MerchantShopStat } from '@/core/records/ec/settlements'
import type { FigureCard } from '@/core/ui/FigureCards.vue'

/** Figure cards of a shop's dashboard. */
export const shopFigures = (stat: MerchantShopStat): FigureCard[] => [
  {
    label: '累计销售额',
    icon: Money,
    value: yuanOrZero(stat.salesAmount),
    hint: `今日 ${yuanOrZero(stat.todaySalesAmount)}`,
    tone: 'brand',
  },
  {
    label: '累计订单',
    icon: List,
    value: formatThousands(stat.orderCount),
    hint: `今日 ${formatThousands(stat.todayOrderCount)}`,
    tone: 'warn',
  },
  {
    label: '在售商品',
    icon: Goods,
    value: formatThousands(stat.productCount),
    hint: `待发货 ${formatThousands(stat.pendingShipCount)}`,
    tone: 'good',
  },
  {
    label: '待发货订单',
    icon: Van,
    value: formatThousands(stat.pendingShipCount),
    hint: `待使用 ${formatThousands(stat.pendingUseCount)}`,
    tone: 'warn',
  },
  {
    label: '已完成',
    icon: CircleCheck,
    value: formatThousands(stat.finishedCount),
    hint: `已核销 ${formatThousands(stat.verifiedCount)}`,
    tone: 'info',
  },
  {
    label: '退款中',
    icon: RefreshLeft,
    value: formatThousands(stat.refundCount),
    hint: `已退款 ${formatThousands(stat.refundedCount)}`,
    tone: 'bad',
  },
]
