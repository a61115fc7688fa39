import type { DeviceModuleCode } from '../../src/core/records/devices'

/** The modules that can be enabled on a device, in the order of the selection list. */
export const MODULE_NAMES: Record<DeviceModuleCode, string> = {
  sell: '窗口售票',
  print: '票据打印',
  idcard: '身份证读取',
  shift: '交接班',
  pay: '移动支付',
  report: '信息查询',
  check: '检票核销',
  face: '人脸核验',
  read: '证卡识读',
}
