/*
 * All data of the service. Each tenant has a scope of its own, so a handler that reads its caller's scope
 * can't reach another tenant's records; the platform has one too. Records are seeded on first use, so that
 * the service starts at once.
 */
import { randomBytes } from 'node:crypto'
import { formatDate, formatDateTime } from '../../src/core/lib/dates'
import { refuse } from './refusal'

/*
 * "Today", opening hours and all stored times are in the park's time zone, wherever the machine is. This sets
 * it for the whole process, so all date functions may be used here.
 */
process.env.TZ = 'Asia/Shanghai'

export const DEMO_TENANT_ID = 1
const PLATFORM_ID = 0

export interface Clock {
  now(): number
}

interface ScheduledAction {
  time: number
  action: () => void
}

export class World {
  private readonly scopes = new Map<number, Scope>()
  private readonly scheduledActions = new Set<ScheduledAction>()

  constructor(
    readonly clock: Clock,
    /** Receives the SMS that a real service would send. */
    readonly sendSms: (line: string) => void,
    /** For how many days back sales are seeded. */
    readonly pastDays = 40,
    /** How many hours ahead simulated visitors go on buying; 0 in tests, which count their own sales. */
    private readonly hoursAhead = 0,
    /** Signs the access tokens and salts the passwords. */
    readonly secretKey = randomBytes(32),
  ) {}

  readonly platform = this.tenant(PLATFORM_ID)

  tenant(tenantId: number): Scope {
    let scope = this.scopes.get(tenantId)
    if (!scope) {
      scope = new Scope(this, tenantId)
      this.scopes.set(tenantId, scope)
    }
    return scope
  }

  /**
   * Runs an action at a time: at the latest before the next request is handled, or at once when the time has
   * already passed.
   */
  runAt(time: number, action: () => void): void {
    if (time <= this.clock.now()) action()
    else this.scheduledActions.add({ time, action })
  }

  /** Runs an action of a simulated visitor at a time. Drops it if that is more than `hoursAhead` from now. */
  simulateAt(time: number, action: () => void): void {
    if (time <= this.clock.now() + this.hoursAhead * 3600_000) this.runAt(time, action)
  }

  /** Runs all actions that are due, the earliest first. */
  runDue(): void {
    const due = [...this.scheduledActions].filter(({ time }) => time <= this.clock.now())
    for (const scheduled of due.sort((a, b) => a.time - b.time)) {
      // An action may itself call `runDue`, which has then already run and removed the others.
      const isWaiting = this.scheduledActions.delete(scheduled)
      if (isWaiting) scheduled.action()
    }
  }
}

export class Scope {
  constructor(
    readonly world: World,
    readonly tenantId: number,
  ) {}

  /** Only the demo tenant and the platform start with records. */
  get isSeeded(): boolean {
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

/** A scope, or a call, which has its caller's scope. */
export type ScopeOrCall = Scope | { readonly scope: Scope }

export const scopeOf = (scopeOrCall: ScopeOrCall): Scope =>
  scopeOrCall instanceof Scope ? scopeOrCall : scopeOrCall.scope

/** Keeps one value for each scope, made on first use. */
export function perScope<T>(make: (scope: Scope) => T): (scopeOrCall: ScopeOrCall) => T {
  const values = new WeakMap<Scope, { value: T }>()
  return (scopeOrCall) => {
    const scope = scopeOf(scopeOrCall)
    let entry = values.get(scope)
    if (!entry) {
      entry = { value: make(scope) }
      values.set(scope, entry)
    }
    return entry.value
  }
}

/** For data of the platform itself, which is the same for every tenant. */
export const platformWide =
  <T>(valueFor: (scopeOrCall: ScopeOrCall) => T) =>
  (scopeOrCall: ScopeOrCall): T =>
    valueFor(scopeOf(scopeOrCall).world.platform)

type RecordId = number | string

/** The records of one kind in one scope. */
export class Table<T extends object> {
  private readonly rows = new Map<string, T>()
  private lastId = 1000

  constructor(
    readonly key: keyof T & string,
    seeds: Array<Partial<T>>,
    readonly notFoundMessage: string,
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

  /** Like `find`, but refuses the request if there is no such record. */
  get(id: unknown): T {
    return this.find(id) ?? refuse(this.notFoundMessage)
  }

  /** Gives the record the next number, unless it has an id already. Refuses an id that is taken. */
  add(fields: Partial<T>): T {
    if (this.rows.has(String(fields[this.key]))) refuse('编号已存在')
    return this.put(fields)
  }

  /** Like `add`, but replaces a record that has the same id. */
  put(fields: Partial<T>): T {
    const id = (fields[this.key] as RecordId | undefined) ?? ++this.lastId
    if (typeof id === 'number') this.lastId = Math.max(this.lastId, id)
    const row = { ...fields, [this.key]: id } as T
    this.rows.set(String(id), row)
    return row
  }

  change(id: unknown, fields: Partial<T>): T {
    const row = this.get(id)
    const currentId = row[this.key]
    return Object.assign(row, fields, { [this.key]: currentId })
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
  notFoundMessage = '记录不存在或已删除',
): (scopeOrCall: ScopeOrCall) => Table<T> {
  return perScope((scope) => new Table<T>(key, scope.isSeeded ? seeds(scope) : [], notFoundMessage))
}
