import { isRefusal, isReloginCode } from '@/core/http'
import { newUuid } from '@/core/lib/uuid'

/** The service said no. A session that ended says nothing about the try before, which may have gone through. */
export const isLastWord = (error: unknown): boolean => isRefusal(error) && !isReloginCode(error.code)

/**
 * Keeps a repeated press from ordering twice. A call whose end is unknown is repeated under its old key
 * as long as its content is the same; once the service agreed or refused, or with other content, the key is new.
 */
export function useRequestKeys() {
  const open = new Map<string | number, { key: string; content: string }>()

  /** `line` tells the lines of a cart apart. Steps that belong together, such as order and payment, go into one call. */
  async function withKey<T>(
    line: string | number,
    content: unknown,
    call: (key: string) => Promise<T>,
    makeKey: () => string = newUuid,
  ): Promise<T> {
    const text = JSON.stringify(content)
    const before = open.get(line)
    const key = before?.content === text ? before.key : makeKey()
    open.set(line, { key, content: text })
    try {
      const reply = await call(key)
      open.delete(line)
      return reply
    } catch (error) {
      if (isLastWord(error)) open.delete(line)
      throw error
    }
  }

  /** For the next customer, whose order may look the same; `line` forgets that one alone. */
  const forget = (line?: string | number) => (line === undefined ? open.clear() : void open.delete(line))

  return { withKey, forget }
}
