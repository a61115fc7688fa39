export type TagType = 'primary' | 'success' | 'warning' | 'danger' | 'info'

/** What `StatusTag` shows for each code; a plain label table of `records` will do as well. */
export type StatusTable = Record<string | number, string | { text?: string; type?: TagType; last?: true }>

/** A code table of `records` with the colours that its codes have on a screen. */
export const tagsOf = <Code extends string | number>(
  names: Readonly<Record<Code, string>>,
  types: Readonly<Record<Code, TagType>>,
): Record<Code, { text: string; type: TagType }> =>
  Object.fromEntries(
    Object.entries<TagType>(types).map(([code, type]) => [code, { text: names[code as Code], type }]),
  ) as never

/** For records that are switched on and off. */
export const ENABLED_STATUS = {
  1: { text: '启用', type: 'success' },
  0: { text: '停用', type: 'info', last: true },
} as const satisfies StatusTable
