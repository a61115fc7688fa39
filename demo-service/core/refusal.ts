/** Codes the client acts on; any other code only shows its sentence. */
const REFUSED = 1001
export const FORBIDDEN = 4030
export const RELOGIN = 2000
export const NOT_OFFERED = 5010

/** An answer of the service that says no, in a sentence for the user. */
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
