import { readExcel } from './spreadsheet'

/** A column of a spreadsheet that users fill in for an import. */
export interface SheetColumn<Row> {
  field: keyof Row & string
  /** Accepted column titles. */
  headers: string[]
  /** Converts the cell's text, which is empty for an empty cell. By default the text is kept. */
  read?: (text: string) => Row[keyof Row & string]
}

export interface SheetRows<Row> {
  rows: Row[]
  /** The column titles as written in the file. */
  headers: string[]
}

/** Reads a spreadsheet. Each row has exactly the fields of `columns`. */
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
