/** For this code, the client only shows the message. It reacts to the codes below. */
const REFUSED = 1001
export const FORBIDDEN = 4030
export const RELOGIN = 2000
export const NOT_OFFERED = 5010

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
