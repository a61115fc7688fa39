/** The rows of a field that holds a list, or a list as JSON text; empty for anything else. */
export function listIn<Row>(value: Row[] | string | null | undefined): Row[] {
  try {
    const list: unknown = typeof value === 'string' ? JSON.parse(value) : value
    return Array.isArray(list) ? list.filter(Boolean) : []
  } catch {
    return []
  }
}
