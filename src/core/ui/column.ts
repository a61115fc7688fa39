import { ElTable, ElTableColumn } from 'element-plus'
import 'element-plus/es/components/table-column/style/css'

// All tables look alike; stripes stand where a screen asks for them.
ElTable.setPropsDefaults({ border: true })

type Base<Row extends object> = Omit<Parameters<typeof ElTableColumn<Row>>[0], 'prop' | 'formatter'>

/** Of rows of several kinds, the fields of any. */
type FieldOf<Row> = Row extends Row ? keyof Row & string : never

/** What a list holds, where its rows have no name of their own. */
export type RowOf<List> = NonNullable<List> extends Array<infer Row extends object> ? Row : never

/**
 * The kit's column, which knows its rows: a field that was renamed, or misspelt, is found by the compiler.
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
