/*
 * Describes the spreadsheet for importing devices from both sides: the template that users
 * download and the columns read back from a filled file. Both take the same map of type codes to
 * names, so names offered in the template can be converted to codes on import.
 */
import type { SheetColumn } from '@/core/lib/sheetRows'
import { exportSheets } from '@/core/lib/spreadsheet'
import type { DeviceImportRow } from '@/core/records/devices'
import { normalizeOnlineTime } from './deviceForm'

/**
 * Each sample holds the type name, the location and the maintainer, in this order.
 */
const SAMPLES = [
  ['三辊闸', '主入口 1 号通道', '张晓岚'],
  ['翼闸', '主入口 2 号通道', '张晓岚'],
  ['摆闸', '主入口 3 号通道', '张晓岚'],
  ['简易闸机', '西侧门 1 号通道', '李海宁'],
  ['主机售取票机', '西门票务大厅', '李海宁'],
  ['手持机', '园内流动核验', '王一帆'],
  ['售票电脑', '主入口售票窗口 2', '王一帆'],
]

/** The second sheet lists the device types allowed in the first. */
export const downloadTemplate = (types: Record<string, string>): Promise<void> => {
  // The index keeps addresses and serial numbers distinct: the first row ends in 11 and gets
  // SB-101, the seventh ends in 17 and gets SB-107.
  const rows = SAMPLES.map(([type, location, maintainer], index) => ({
    设备类型: type,
    MAC地址: `A4:83:E7:11:00:${index + 11}`,
    序列号: `SB-${index + 101}`,
    设备位置: location,
    启用时间: '2026-10-01 08:00:00',
    维护人员: maintainer,
  }))
  const dictionary = Object.values(types).map((name) => ({ 设备类型: name }))
  return exportSheets(
    [
      { name: 'Sheet1', rows },
      { name: '类型字典', rows: dictionary },
    ],
    '设备导入模板',
  )
}

/** An unknown type name is sent unchanged: it may be a code, and the service validates it. */
export function deviceColumns(types: Record<string, string>): Array<SheetColumn<DeviceImportRow>> {
  // Turns the map round to look codes up by name. If two codes had the same name, the later one
  // would win.
  const codes = new Map(Object.entries(types).map(([code, name]) => [name, code]))
  return [
    { field: 'type', headers: ['设备类型', '类型'], read: (type) => codes.get(type) ?? type },
    { field: 'mac', headers: ['MAC地址', 'MAC', '硬件MAC地址', '硬件MAC'] },
    { field: 'sn', headers: ['序列号', '设备序列号'] },
    { field: 'brand', headers: ['品牌'] },
    { field: 'model', headers: ['型号'] },
    { field: 'ip', headers: ['内网IP', 'IP地址', 'IP'] },
    { field: 'fwVer', headers: ['固件版本'] },
    { field: 'location', headers: ['设备位置', '位置', '安装位置', '部署位置'] },
    {
      field: 'onlineTime',
      headers: ['启用时间', '上线时间'],
      // An empty cell gives undefined, but the column needs text.
      read: (time) => normalizeOnlineTime(time) ?? '',
    },
    { field: 'maintainer', headers: ['维护人员', '维护人', '责任人'] },
  ]
}
