import type { Call } from './call'
import { Table } from './world'

type TableOf<T extends object> = (call: Call) => Table<T>

/** The records with certain field values, such as one `userId`. Others count as missing; new ones get the values. */
class PartialTable<T extends object> extends Table<T> {
  constructor(
    private readonly whole: Table<T>,
    private readonly values: Partial<T>,
  ) {
    super(whole.key, [], whole.notFoundMessage)
  }

  private belongs(row: T): boolean {
    return Object.entries(this.values).every(([field, value]) => row[field as keyof T] === value)
  }

  override all(): T[] {
    return this.whole.where((row) => this.belongs(row))
  }

  override find(id: unknown): T | undefined {
    const row = this.whole.find(id)
    return row && this.belongs(row) ? row : undefined
  }

  override put(fields: Partial<T>): T {
    return this.whole.add({ ...fields, ...this.values })
  }

  override remove(id: unknown): void {
    this.get(id)
    this.whole.remove(id)
  }
}

/** Limits a table to the caller's part of it, such as a merchant's products or a tenant's accounts. */
export const partOf =
  <T extends object>(table: TableOf<T>, valuesOf: (call: Call) => Partial<T>): TableOf<T> =>
  (call) =>
    new PartialTable(table(call), valuesOf(call))

/**
 * Limits a table to the caller's own records. The result works with all helpers for tables:
 *
 *     const myAddresses = ownRecords(addresses)
 *     'DELETE /api/v1/ec/address/{id}': signedIn(removeFrom(myAddresses)),
 */
export const ownRecords = <T extends { userId?: number }>(table: TableOf<T>): TableOf<T> =>
  partOf(table, ({ user }) => ({ userId: user.userId }) as Partial<T>)
