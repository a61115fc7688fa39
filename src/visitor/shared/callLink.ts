import type { NearbyStore } from '@/core/records/ec/nearby'

/** Dials the store; a link of any other kind that stands in its place never opens. */
export const callLink = ({ phoneCallable }: NearbyStore): string | undefined =>
  /^tel:/i.test(phoneCallable ?? '') ? phoneCallable : undefined
