/*
 * Defines how the columns of a staff sheet become import rows, and the template that users fill
 * in. The template's headers and duties must stay readable by `staffColumns`.
 */
import type { SheetColumn } from '@/core/lib/sheetRows'
import type { Dictionary, StaffImportRow } from '@/core/records/scenic'

export const DEFAULT_DUTY = 'BOTH'

export const TEMPLATE_NAME = '售检票人员导入模板'
export const TEMPLATE_ROWS = [
  { 姓名: '张晓岚', 部门: '票务部', 工号: 'PW-001', 电话: '13800000001', 岗位: '售检票' },
  { 姓名: '李海宁', 部门: '票务部', 工号: 'PW-002', 电话: '13800000002', 岗位: '售票' },
  { 姓名: '王一帆', 部门: '检票组', 工号: 'JC-001', 电话: '13800000003', 岗位: '检票' },
]

/** Sheets contain the names of duties. Unknown names are sent unchanged, and the service validates them. */
export function staffColumns(duties: Dictionary): Array<SheetColumn<StaffImportRow>> {
  // Turns code-to-label into label-to-code. A Map does not find inherited names such as
  // `constructor`.
  const codes = new Map(Object.entries(duties).map(([code, label]) => [label, code]))
  return [
    { field: 'name', headers: ['姓名', 'name', '名字'] },
    { field: 'dept', headers: ['部门', 'dept', '所属部门'] },
    { field: 'staffNo', headers: ['工号', 'staffNo', '员工编号'] },
    { field: 'phone', headers: ['电话', 'phone', '手机号', '联系电话'] },
    {
      field: 'duty',
      headers: ['岗位', 'duty', '职务'],
      // With the usual labels, 售票 gives SELL, an empty cell gives BOTH, and SELL stays SELL.
      read: (duty) => codes.get(duty) ?? (duty || DEFAULT_DUTY),
    },
  ]
}
