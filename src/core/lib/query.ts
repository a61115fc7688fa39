type Filled<T> = { [Name in keyof T]?: Exclude<T[Name], '' | null> }

/** The fields of a filter or form that say something: texts lose their blanks, what is empty is left out. 0 and false stay. */
export function filled<T extends object>(fields: T): Filled<T> {
  const entries = Object.entries(fields)
    .map(([name, value]) => [name, typeof value === 'string' ? value.trim() : value] as const)
    .filter(([, value]) => value !== '' && value !== null && value !== undefined)
  return Object.fromEntries(entries) as Filled<T>
}

/** Whether a filter leaves everything in: an empty list is then one that nobody has begun. */
export const isBlank = (filter: object): boolean => Object.keys(filled(filter)).length === 0
