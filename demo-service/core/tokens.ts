import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto'

const HEADER = Buffer.from('{"alg":"HS256","typ":"JWT"}').toString('base64url')

export interface TokenContent {
  /** The session, which ends when its user signs out. */
  sid: string
  /** The user. */
  sub: number
  exp: number
}

/** Signs and reads JSON Web Tokens with a key that lives as long as the service. */
export function createTokens(now: () => number) {
  const key = randomBytes(32)
  const signature = (text: string) => createHmac('sha256', key).update(text).digest()

  return {
    sign(content: TokenContent): string {
      const text = `${HEADER}.${Buffer.from(JSON.stringify(content)).toString('base64url')}`
      return `${text}.${signature(text).toString('base64url')}`
    },

    read(token: string): TokenContent | null {
      const [header, payload, given] = token.split('.')
      if (!header || !payload || !given) return null
      const expected = signature(`${header}.${payload}`)
      const actual = Buffer.from(given, 'base64url')
      if (actual.length !== expected.length || !timingSafeEqual(actual, expected)) return null
      const content = JSON.parse(Buffer.from(payload, 'base64url').toString()) as TokenContent
      return content.exp * 1000 > now() ? content : null
    },
  }
}
