import { page } from '@/core/routes'

export const routes = [
  page('device', 'admin-device', '设备管理', () => import('./admin-device/Devices.vue'), 'menu:device'),
  page(
    'device-monitor',
    'admin-device-monitor',
    '设备监控',
    () => import('./admin-device-monitor/DeviceMonitor.vue'),
    'menu:device:monitor',
  ),
  page(
    'repair-order',
    'admin-repair-order',
    '检修工单',
    () => import('./admin-repair-order/RepairOrders.vue'),
    'menu:repair:order',
  ),
  page(
    'repair-staff',
    'admin-repair-staff',
    '检修人员与报表',
    () => import('./admin-repair-staff/RepairStaff.vue'),
    'menu:repair:staff',
  ),
]
