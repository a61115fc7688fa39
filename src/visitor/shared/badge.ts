/** Text of a badge: at most "99+", and empty for 0. */
export function badgeOf(count: number): string {
  if (count <= 0) return ''
  return count > 99 ? '99+' : String(count)
}
