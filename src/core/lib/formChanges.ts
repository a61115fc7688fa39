/**
 * Returns the fields of a form that were changed since it was opened. When a call replaces the whole record,
 * apply only these to its latest version; otherwise the form undoes what others have saved meanwhile:
 *
 *     const latest = formOf(await api.detail(id))
 *     await api.save(bodyOf({ ...latest, ...changesIn(form, opened) }))
 */
export const changesIn = <Form extends object>(form: Form, opened: Form): Partial<Form> => {
  const isChanged = ([name, value]: [string, unknown]) =>
    JSON.stringify(value) !== JSON.stringify(opened[name as keyof Form])
  return Object.fromEntries(Object.entries(form).filter(isChanged)) as Partial<Form>
}

const MANY_CHARACTERS = 20
/** Dates are chosen, not typed, so their characters don't count. */
const DATE = /^\d{4}-\d\d-\d\d/

function charactersIn(now: unknown, before: unknown): number {
  if (typeof now === 'string') return now === before || DATE.test(now) ? 0 : now.length
  const previous = new Map(Object.entries(before ?? {}))
  return Object.entries(now ?? {}).reduce(
    (sum, [name, part]) => sum + charactersIn(part, previous.get(name)),
    0,
  )
}

/** Whether closing the form (or text field) would lose at least 20 typed characters. */
export const losesLongText = (typed: unknown, opened: unknown): boolean =>
  charactersIn(typed, opened) >= MANY_CHARACTERS
