import { createHmac, timingSafeEqual } from 'node:crypto'
import type { World } from './world'

const HEADER = Buffer.from('{"alg":"HS256","typ":"JWT"}').toString('base64url')

export interface TokenContent {
  /** The id of the session, which ends when its user signs out. */
  sid: string
  /** The user's id. */
  sub: number
  /** When it expires, in seconds since 1970. */
  exp: number
}

const signature = ({ secretKey }: World, text: string) =>
  createHmac('sha256', secretKey).update(text).digest()

/** Makes a JSON Web Token. */
export function signToken(world: World, content: TokenContent): string {
  const text = `${HEADER}.${Buffer.from(JSON.stringify(content)).toString('base64url')}`
  return `${text}.${signature(world, text).toString('base64url')}`
}

export function readToken(world: World, token: string): TokenContent | null {
  const [header, payload, signed] = token.split('.')
  if (!header || !payload || !signed) return null
  const expected = signature(world, `${header}.${payload}`)
  const actual = Buffer.from(signed, 'base64url')
  if (actual.length !== expected.length || !timingSafeEqual(actual, expected)) return null
  const content = JSON.parse(Buffer.from(payload, 'base64url').toString()) as TokenContent
  return content.exp * 1000 > world.clock.now() ? content : null
}
