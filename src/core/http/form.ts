/** A form for an upload; a field that is absent or an empty text is left out, 0 and false are sent. */
export function formOf(
  fields: Record<string, Blob | string | number | boolean | null | undefined>,
): FormData {
  const form = new FormData()
  for (const [name, value] of Object.entries(fields)) {
    if (value === undefined || value === null || value === '') continue
    form.set(name, value instanceof Blob ? value : String(value))
  }
  return form
}
