export const CSV_TYPE = 'text/csv;charset=utf-8'
export const BYTE_ORDER_MARK = '\uFEFF'

/** Starts the download of a file. `keptMs` is how long its blob URL stays valid. */
export function downloadFile(file: Blob, fileName: string, keptMs = 0): void {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = fileName
  link.click()
  const release = () => URL.revokeObjectURL(link.href)
  if (keptMs) setTimeout(release, keptMs)
  else release()
}

/** Makes a CSV file. Without the byte-order mark, spreadsheet programs misread Chinese characters. */
export const csvFile = (text: string): Blob =>
  new Blob([text.startsWith(BYTE_ORDER_MARK) ? '' : BYTE_ORDER_MARK, text], { type: CSV_TYPE })

export const downloadCsv = (text: string, fileName: string): void => downloadFile(csvFile(text), fileName)

/** Writes rows as CSV. Texts that a spreadsheet program would run as a formula get a leading "'". */
export const csvText = (rows: readonly (readonly unknown[])[]): string =>
  rows.map((row) => row.map(csvCell).join(',')).join('\r\n')

function csvCell(value: unknown): string {
  const text = String(value ?? '')
  const isFormula = /^[=+\-@\t\r]/.test(text) && !/^[+-]?\d+(\.\d+)?%?$/.test(text)
  const safe = isFormula ? `'${text}` : text
  return /[",\r\n]/.test(safe) ? `"${safe.replace(/"/g, '""')}"` : safe
}
