export type TagType = 'primary' | 'success' | 'warning' | 'danger' | 'info'

/** What `StatusTag` shows for each code; a plain label table of `records` will do as well. */
export type StatusTable = Record<string | number, string | { text?: string; type?: TagType }>
