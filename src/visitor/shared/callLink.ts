/** Dials a shop, whose number shows masked; a link of any other kind that stands in its place never opens. */
export const callLink = ({ phoneCallable }: { phoneCallable?: string }): string | undefined =>
  /^tel:/i.test(phoneCallable ?? '') ? phoneCallable : undefined
