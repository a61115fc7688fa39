/** Builds the form data of an upload. Missing and empty fields are left out; 0 and false are sent. */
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
