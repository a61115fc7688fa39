import type { Call } from './call'
import { Table } from './world'

/** The part of a table that belongs to one user. Another's records count as missing, and new ones are the user's. */
class OwnRecords<T extends { userId?: number }> extends Table<T> {
  constructor(
    private readonly whole: Table<T>,
    private readonly userId: number,
  ) {
    super(whole.key, [], whole.missing)
  }

  override all(): T[] {
    return this.whole.where(({ userId }) => userId === this.userId)
  }

  override find(id: unknown): T | undefined {
    const row = this.whole.find(id)
    return row?.userId === this.userId ? row : undefined
  }

  override add(fields: Partial<T>): T {
    return this.whole.add({ ...fields, userId: this.userId })
  }

  override remove(id: unknown): void {
    this.get(id)
    this.whole.remove(id)
  }
}

/**
 * Only what is the caller's own, in the same words as the whole table:
 *
 *     const myAddresses = own(addresses)
 *     'GET /api/v1/ec/address': signedIn(listOf(myAddresses)),
 */
export const own =
  <T extends { userId?: number }>(table: (call: Call) => Table<T>) =>
  (call: Call): Table<T> =>
    new OwnRecords(table(call), call.user.userId)
