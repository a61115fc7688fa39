/** Rows that come as a list or as its JSON text; none from anything else. */
export function listIn<Row>(value: Row[] | string | null | undefined): Row[] {
  try {
    const list: unknown = typeof value === 'string' ? JSON.parse(value) : value
    return Array.isArray(list) ? list.filter(Boolean) : []
  } catch {
    return []
  }
}
