type Filled<T> = { [Name in keyof T]?: Exclude<T[Name], '' | null> }

/** The fields of a filter or form that aren't empty, with trimmed texts. 0 and false count as filled. */
export function withoutEmptyFields<T extends object>(fields: T): Filled<T> {
  const entries = Object.entries(fields)
    .map(([name, value]) => [name, typeof value === 'string' ? value.trim() : value] as const)
    .filter(([, value]) => value !== '' && value !== null && value !== undefined)
  return Object.fromEntries(entries) as Filled<T>
}

/** Whether no filter is set. An empty list then means that there are no records at all. */
export const isBlank = (filter: object): boolean => Object.keys(withoutEmptyFields(filter)).length === 0
