import { readExcel } from './spreadsheet'

/** A column of a sheet that people fill in for an import. */
export interface SheetColumn<Row> {
  field: keyof Row & string
  /** What may stand over it. */
  headers: string[]
  /** What the row holds for the cell's text, which is empty where the sheet says nothing. */
  read?: (text: string) => Row[keyof Row & string]
}

export interface SheetRows<Row> {
  rows: Row[]
  /** As they stand in the sheet. */
  headers: string[]
}

/** The rows of a chosen file, each with all fields of the columns and nothing else. */
export async function readRows<Row extends object>(
  file: Blob,
  columns: ReadonlyArray<SheetColumn<Row>>,
): Promise<SheetRows<Row>> {
  const fields = columns.flatMap(({ field, headers }) => headers.flatMap((header) => [header, field]))
  const { rows, headers } = await readExcel(file, fields)
  const rowOf = (cells: Record<string, string>) =>
    Object.fromEntries(
      columns.map(({ field, read }) => {
        const text = cells[field] ?? ''
        return [field, read ? read(text) : text]
      }),
    ) as Row
  return { rows: rows.map(rowOf), headers }
}
