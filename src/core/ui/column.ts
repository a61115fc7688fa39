import { ElTableColumn } from 'element-plus'
import 'element-plus/es/components/table-column/style/css'

type Base<Row extends object> = Omit<Parameters<typeof ElTableColumn<Row>>[0], 'prop' | 'formatter'>

/** The kit's column, which knows its rows: `const Column = columnOf<Merchant>()`. */
export const columnOf = <Row extends object>() =>
  ElTableColumn as unknown as new () => {
    $props: Base<Row> & { prop?: keyof Row & string; formatter?: (row: Row) => string }
    $slots: { default?: (scope: { row: Row; $index: number }) => unknown; header?: () => unknown }
  }
