/*
 * Everything the service remembers. Each tenant has a scope of its own, so a handler that reads its
 * caller's scope can't reach another tenant's records; what belongs to the platform has one too.
 * Records are made when they are first asked for: the service starts at once.
 */
import { randomBytes } from 'node:crypto'
import { formatDate, formatDateTime } from '../../src/core/lib/dates'
import { refuse } from './refusal'

/*
 * The service stands in the park, wherever its machine does: "today", opening hours and every time it
 * writes are the park's. It holds for the whole process, so all date functions may be used here.
 */
process.env.TZ = 'Asia/Shanghai'

export const DEMO_TENANT_ID = 1
const PLATFORM_ID = 0

export interface Clock {
  now(): number
}

interface Deadline {
  time: number
  end: () => void
}

export class World {
  private readonly scopes = new Map<number, Scope>()
  private readonly deadlines = new Set<Deadline>()

  constructor(
    readonly clock: Clock,
    /** What a phone network, a printer or an operator would receive. */
    readonly tell: (line: string) => void,
    /** How far back the seeded sales go. */
    readonly pastDays = 40,
    /** How long strangers go on by themselves: not at all in tests, which count their own sales. */
    private readonly hoursAhead = 0,
    /** Signs who is signed in, and salts the passwords. */
    readonly key = randomBytes(32),
  ) {}

  readonly platform = this.tenant(PLATFORM_ID)

  tenant(tenantId: number): Scope {
    let scope = this.scopes.get(tenantId)
    if (!scope) this.scopes.set(tenantId, (scope = new Scope(this, tenantId)))
    return scope
  }

  /**
   * Does what has to happen at a time, whether or not anybody looks at its record: at the latest before the
   * first call after it is answered, and at once when it is over already.
   */
  at(time: number, end: () => void): void {
    if (time <= this.clock.now()) end()
    else this.deadlines.add({ time, end })
  }

  /** The same for what strangers do. Beyond the hours in which they go on by themselves, nothing happens. */
  meanwhile(time: number, happen: () => void): void {
    if (time <= this.clock.now() + this.hoursAhead * 3600_000) this.at(time, happen)
  }

  /** Ends what is due by now, the earliest first. */
  endDue(): void {
    const due = [...this.deadlines].filter(({ time }) => time <= this.clock.now())
    for (const deadline of due.sort((a, b) => a.time - b.time)) {
      // One that ends may itself ask for the others.
      if (this.deadlines.delete(deadline)) deadline.end()
    }
  }
}

export class Scope {
  constructor(
    readonly world: World,
    readonly tenantId: number,
  ) {}

  /** Only the demo tenant and the platform start with records; another tenant starts empty. */
  get seeded(): boolean {
    return this.tenantId === DEMO_TENANT_ID || this.tenantId === PLATFORM_ID
  }

  now(): number {
    return this.world.clock.now()
  }

  /** "2027-01-31", the given number of days from today. */
  day(offset = 0): string {
    const date = new Date(this.now())
    date.setDate(date.getDate() + offset)
    return formatDate(date)
  }

  /** "2027-01-31 09:05:00", the given number of milliseconds from now. */
  time(offsetMs = 0): string {
    return formatDateTime(this.now() + offsetMs)
  }
}

/** Where records lie: a scope, or a call, which has its caller's. */
export type Place = Scope | { readonly scope: Scope }

export const scopeOf = (place: Place): Scope => (place instanceof Scope ? place : place.scope)

/** One value for each scope, made when it is first asked for. */
export function remembered<T>(make: (scope: Scope) => T): (place: Place) => T {
  const values = new WeakMap<Scope, { value: T }>()
  return (place) => {
    const scope = scopeOf(place)
    let kept = values.get(scope)
    if (!kept) values.set(scope, (kept = { value: make(scope) }))
    return kept.value
  }
}

/** What belongs to the platform and not to a tenant: the same wherever it is asked for. */
export const platformWide =
  <T>(keep: (place: Place) => T) =>
  (place: Place): T =>
    keep(scopeOf(place).world.platform)

type RecordId = number | string

/** The records of one kind in one scope. */
export class Table<T extends object> {
  private readonly rows = new Map<string, T>()
  private lastId = 1000

  constructor(
    readonly key: keyof T & string,
    seeds: Array<Partial<T>>,
    readonly missing: string,
  ) {
    for (const seed of seeds) this.add(seed)
  }

  all(): T[] {
    return [...this.rows.values()]
  }

  where(test: (row: T) => boolean): T[] {
    return this.all().filter(test)
  }

  find(id: unknown): T | undefined {
    return this.rows.get(String(id))
  }

  /** The record, or a refusal that says what is missing. */
  get(id: unknown): T {
    return this.find(id) ?? refuse(this.missing)
  }

  /** Numbers the record unless it brings its own id, which must be new. */
  add(fields: Partial<T>): T {
    if (this.rows.has(String(fields[this.key]))) refuse('编号已存在')
    return this.put(fields)
  }

  /** Takes the place of a record with the same id. */
  put(fields: Partial<T>): T {
    const id = (fields[this.key] as RecordId | undefined) ?? ++this.lastId
    if (typeof id === 'number') this.lastId = Math.max(this.lastId, id)
    const row = { ...fields, [this.key]: id } as T
    this.rows.set(String(id), row)
    return row
  }

  change(id: unknown, fields: Partial<T>): T {
    const row = this.get(id)
    const own = row[this.key]
    return Object.assign(row, fields, { [this.key]: own })
  }

  remove(id: unknown): void {
    this.get(id)
    this.rows.delete(String(id))
  }
}

/**
 * Declares the records of one kind:
 *
 *     export const guides = records<Guide>('guideId', () => [{ name: '林一舟' }])
 *     guides(call.scope).get(id)
 */
export function records<T extends object>(
  key: keyof T & string,
  seeds: (scope: Scope) => Array<Partial<T>> = () => [],
  missing = '记录不存在或已删除',
): (place: Place) => Table<T> {
  return remembered((scope) => new Table<T>(key, scope.seeded ? seeds(scope) : [], missing))
}
