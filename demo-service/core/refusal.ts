/** The client renews the session, or shows the login page. For all other codes, it shows the message. */
export const RELOGIN = 2000
export const FORBIDDEN = 4030
export const NOT_OFFERED = 5010
const REFUSED = 1001

/** Ends a call with an error code and a sentence for the user. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly code: number = REFUSED,
  ) {
    super(message)
  }
}

export function refuse(sentence: string, code = REFUSED): never {
  throw new Refusal(sentence, code)
}
