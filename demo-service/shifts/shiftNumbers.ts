/** The number of a user's first shift on a day, such as "B270101-03". Later ones get a suffix. */
export const shiftNoOf = (userId: number, date: string): string =>
  `B${date.slice(2).replace(/-/g, '')}-${String(userId).padStart(2, '0')}`
