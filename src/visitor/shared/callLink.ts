/**
 * The link that calls a shop. The shown number is masked, so the service sends this link besides it.
 * Undefined if the link isn't a "tel:" link.
 */
export const callLink = ({ phoneCallable }: { phoneCallable?: string }): string | undefined =>
  /^tel:/i.test(phoneCallable ?? '') ? phoneCallable : undefined
