import { createHmac, timingSafeEqual } from 'node:crypto'
import type { World } from './world'

const HEADER = Buffer.from('{"alg":"HS256","typ":"JWT"}').toString('base64url')

export interface TokenContent {
  /** The session, which ends when its user signs out. */
  sid: string
  /** The user. */
  sub: number
  exp: number
}

const signature = ({ key }: World, text: string) => createHmac('sha256', key).update(text).digest()

/** A JSON Web Token. */
export function signToken(world: World, content: TokenContent): string {
  const text = `${HEADER}.${Buffer.from(JSON.stringify(content)).toString('base64url')}`
  return `${text}.${signature(world, text).toString('base64url')}`
}

export function readToken(world: World, token: string): TokenContent | null {
  const [header, payload, given] = token.split('.')
  if (!header || !payload || !given) return null
  const expected = signature(world, `${header}.${payload}`)
  const actual = Buffer.from(given, 'base64url')
  if (actual.length !== expected.length || !timingSafeEqual(actual, expected)) return null
  const content = JSON.parse(Buffer.from(payload, 'base64url').toString()) as TokenContent
  return content.exp * 1000 > world.clock.now() ? content : null
}
