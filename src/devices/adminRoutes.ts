/*
 * Lists the admin pages for devices and repairs. Each entry passes a path, a title, a loader and a
 * `menu:` code to `page`, and the dynamic imports fetch a page's code only when its loader runs.
 */
import { pagesOf } from '@/core/routes'

const page = pagesOf('admin')

export const routes = [
  page('device', '设备管理', () => import('./admin-device/Devices.vue'), 'menu:device'),
  page(
    'device-monitor',
    '设备监控',
    () => import('./admin-device-monitor/DeviceMonitor.vue'),
    'menu:device:monitor',
  ),
  page(
    'repair-order',
    '检修工单',
    () => import('./admin-repair-order/RepairOrders.vue'),
    'menu:repair:order',
  ),
  page(
    'repair-staff',
    '检修人员与报表',
    () => import('./admin-repair-staff/RepairStaff.vue'),
    'menu:repair:staff',
  ),
]
