import { ElTable, ElTableColumn } from 'element-plus'
import 'element-plus/es/components/table-column/style/css'

// Draws borders in all tables.
ElTable.setPropsDefaults({ border: true })

type Base<Row extends object> = Omit<Parameters<typeof ElTableColumn<Row>>[0], 'prop' | 'formatter'>

/** The fields of a row. For a union of row types, the fields of all of them. */
type FieldOf<Row> = Row extends Row ? keyof Row & string : never

/** The type of a list's rows, if it has no name. */
export type RowOf<List> = NonNullable<List> extends Array<infer Row extends object> ? Row : never

/**
 * Element Plus's table column, typed for its rows. So the compiler finds fields that are misspelt or were renamed.
 *
 *     const Column = columnOf<Merchant>()
 *
 *     <Column label="名称" prop="merchantName" />
 *     <Column label="电话" :formatter="(row) => row.phone || NO_VALUE" />
 *     <Column v-slot="{ row }" label="操作"><el-button link @click="edit(row)">编辑</el-button></Column>
 */
export const columnOf = <Row extends object>() =>
  ElTableColumn as unknown as new () => {
    $props: Base<Row> & {
      prop?: FieldOf<Row>
      formatter?: (row: Row) => string | number | null | undefined
    }
    $slots: { default?: (scope: { row: Row; $index: number }) => unknown; header?: () => unknown }
  }
