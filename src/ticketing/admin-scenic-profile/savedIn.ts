/** The list with a saved record in it: in its old place, or at the end when it is new. */
export function withSaved<T extends object>(list: T[], saved: T, key: keyof T): T[] {
  const isKnown = list.some((one) => one[key] === saved[key])
  return isKnown ? list.map((one) => (one[key] === saved[key] ? saved : one)) : [...list, saved]
}
