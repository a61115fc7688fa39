/** Calls that the client knows and the demo service doesn't answer yet; each refuses in plain words. */
export const pending: readonly string[] = []
