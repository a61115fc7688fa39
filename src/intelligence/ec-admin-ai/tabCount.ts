/** Number in a tab's label; undefined instead of 0 when the list could not be loaded. */
export const tabCount = (count: number, failure: string): number | undefined =>
  failure && !count ? undefined : count
