/**
 * What was changed in a form since it was opened. Whoever saves a whole record lays only that over the record
 * as it is at that moment; else an old form undoes what others have saved meanwhile:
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
/** Chosen again in a moment, but two of them have as many characters. */
const DATE = /^\d{4}-\d\d-\d\d/

function charactersIn(now: unknown, before: unknown): number {
  if (typeof now === 'string') return now === before || DATE.test(now) ? 0 : now.length
  const known = new Map(Object.entries(before ?? {}))
  return Object.entries(now ?? {}).reduce((sum, [name, part]) => sum + charactersIn(part, known.get(name)), 0)
}

/** Whether more than a few words would be lost with the form, or with the text. */
export const isMuchTyped = (typed: unknown, opened: unknown): boolean =>
  charactersIn(typed, opened) >= MANY_CHARACTERS
