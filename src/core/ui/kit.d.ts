import type * as Kit from 'element-plus'

type Named = Omit<Pick<typeof Kit, Extract<keyof typeof Kit, `El${string}`>>, 'ElTableColumn'>

/** The kit knows nothing of a table's rows: a column's slot says itself what a row is. */
interface ColumnScope {
  // eslint-disable-next-line @typescript-eslint/no-explicit-any
  row: any
  $index: number
}

declare module 'vue' {
  // Controls are named in templates and imported on demand by the build.
  interface GlobalComponents extends Named {
    ElTableColumn: new () => {
      $props: InstanceType<typeof Kit.ElTableColumn>['$props']
      $slots: { default?: (scope: ColumnScope) => unknown; header?: () => unknown }
    }
  }
  interface GlobalDirectives {
    vLoading: typeof Kit.vLoading
  }
}
