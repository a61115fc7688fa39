/** "B270101-03": a user's shift of a day; a second one on the same day gets a suffix. */
export const shiftNoOf = (userId: number, date: string): string =>
  `B${date.slice(2).replace(/-/g, '')}-${String(userId).padStart(2, '0')}`
