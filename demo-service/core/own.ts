import type { Call } from './call'
import { Table } from './world'

type Kept<T extends object> = (call: Call) => Table<T>

/** The records of a table that bear a mark. Others count as missing, and new ones get the mark. */
class Part<T extends object> extends Table<T> {
  constructor(
    private readonly whole: Table<T>,
    private readonly mark: Partial<T>,
  ) {
    super(whole.key, [], whole.missing)
  }

  private belongs(row: T): boolean {
    return Object.entries(this.mark).every(([field, value]) => row[field as keyof T] === value)
  }

  override all(): T[] {
    return this.whole.where((row) => this.belongs(row))
  }

  override find(id: unknown): T | undefined {
    const row = this.whole.find(id)
    return row && this.belongs(row) ? row : undefined
  }

  override put(fields: Partial<T>): T {
    return this.whole.add({ ...fields, ...this.mark })
  }

  override remove(id: unknown): void {
    this.get(id)
    this.whole.remove(id)
  }
}

/** A table of which each caller has a part: a merchant's products, a tenant's accounts. */
export const partOf =
  <T extends object>(table: Kept<T>, markOf: (call: Call) => Partial<T>): Kept<T> =>
  (call) =>
    new Part(table(call), markOf(call))

/**
 * Only what is the caller's own, for the same helpers as the whole table:
 *
 *     const myAddresses = own(addresses)
 *     'DELETE /api/v1/ec/address/{id}': signedIn(removeFrom(myAddresses)),
 */
export const own = <T extends { userId?: number }>(table: Kept<T>): Kept<T> =>
  partOf(table, ({ user }) => ({ userId: user.userId }) as Partial<T>)
