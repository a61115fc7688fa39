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

const charactersIn = (value: unknown): number =>
  typeof value === 'string'
    ? value.length
    : Object.values(value ?? {}).reduce((sum: number, part) => sum + charactersIn(part), 0)

/** Whether more than a few words would be lost with the form. */
export const isMuchTyped = (form: object, opened: object): boolean =>
  charactersIn(changesIn(form, opened)) >= MANY_CHARACTERS
