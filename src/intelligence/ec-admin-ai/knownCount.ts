/** For the label of a tab: a list that couldn't be loaded has no number, rather than 0. */
export const knownCount = (count: number, failure: string): number | undefined =>
  failure && !count ? undefined : count
