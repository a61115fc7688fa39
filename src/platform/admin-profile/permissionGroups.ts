import {
  Calendar,
  Key,
  List,
  Menu,
  Monitor,
  OfficeBuilding,
  Ticket,
  TrendCharts,
} from '@element-plus/icons-vue'

const OTHER = 'other'

/** `key` is the part of a permission code before the first colon. */
const PERMISSION_GROUPS = [
  { key: 'menu', label: '菜单与页面', icon: Menu },
  { key: 'order', label: '订单与退票', icon: List },
  { key: 'ticket', label: '票型与库存', icon: Ticket },
  { key: 'stock', label: '库存配额', icon: Calendar },
  { key: 'report', label: '报表与导出', icon: TrendCharts },
  { key: 'device', label: '设备与指令', icon: Monitor },
  { key: 'tenant', label: '租户管理', icon: OfficeBuilding },
  { key: OTHER, label: '其他权限', icon: Key },
]

const keyOf = (code: string) => {
  const [first] = code.split(':')
  return PERMISSION_GROUPS.some(({ key }) => key === first) ? first : OTHER
}

/** Returns the groups that are not empty, each with its codes. */
export const groupPermissions = (codes: string[]) =>
  PERMISSION_GROUPS.map((group) => ({
    ...group,
    codes: codes.filter((code) => keyOf(code) === group.key),
  })).filter((group) => group.codes.length)
