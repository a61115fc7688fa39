export type TagType = 'primary' | 'success' | 'warning' | 'danger' | 'info'

/**
 * The text and colour of each code, for `StatusTag`. A code table of `records`, with texts only, fits as well. `last`
 * moves a code to the end of a select.
 */
export type StatusTable = Record<string | number, string | { text?: string; type?: TagType; last?: true }>

/** Adds colours to a code table of `records`. */
export const tagsOf = <Code extends string | number>(
  names: Readonly<Record<Code, string>>,
  types: Readonly<Record<Code, TagType>>,
): Record<Code, { text: string; type: TagType }> =>
  Object.fromEntries(
    Object.entries<TagType>(types).map(([code, type]) => [code, { text: names[code as Code], type }]),
  ) as never

/** For records that can be enabled and disabled. */
export const ENABLED_STATUS = {
  1: { text: '启用', type: 'success' },
  0: { text: '停用', type: 'info', last: true },
} as const satisfies StatusTable
