/*
 * Request fields are read one by one, and invalid values are refused. A description names the fields that a
 * call may write; all other fields of the request are dropped:
 *
 *     const ticketType: Fields<TicketTypeWrite> = {
 *       name: withMessage('请输入票型名称', text(60)),
 *       category: oneOf(TICKET_CATEGORIES),
 *       priceCent: cents,
 *       validityDays: optional(integer(1, 3650), null),
 *     }
 *
 * An optional field that the screen leaves out is cleared. Fields that the screen never sends aren't
 * described, so they keep their values.
 */
import { isDay } from '../../src/core/lib/calendar'
import { MOBILE_PATTERN, type Id } from '../../src/core/records/common'
import type { Call } from './call'
import { Refusal, refuse } from './refusal'
import type { Table } from './world'

/** Returns the checked value of a field, or refuses it. */
export type Reader<T> = (value: unknown, name: string, call: Call) => T

export type Fields<T> = { [K in keyof T]-?: Reader<T[K]> }

const refuseField = (name: string): never => refuse(`提交的内容不正确：${name}`)

/** Keeps its own message inside `withMessage`, whose sentence is about an empty or malformed field. */
class TooLong extends Refusal {}

export function fieldsFrom<T extends object>(input: unknown, fields: Fields<T>, call: Call): T {
  const values = input as Record<string, unknown>
  const readers = Object.entries<Reader<unknown>>(fields)
  return Object.fromEntries(readers.map(([name, read]) => [name, read(values[name], name, call)])) as T
}

/** Whole cents. A text is refused, because it could mean yuan. */
export const cents: Reader<number> = (value, name) =>
  Number.isSafeInteger(value) && (value as number) >= 0 ? (value as number) : refuseField(name)

/** Yuan with at most two decimals, as commerce calls send amounts. */
export const yuan: Reader<number> = (value, name) =>
  typeof value === 'number' && value >= 0 && Number(value.toFixed(2)) === value ? value : refuseField(name)

/** A whole number in a range. It may be a text, because a query has only texts. */
export const integer =
  (min = 0, max = 999_999): Reader<number> =>
  (value, name) => {
    const number = typeof value === 'string' && /^-?\d+$/.test(value) ? Number(value) : value
    return Number.isSafeInteger(number) && (number as number) >= min && (number as number) <= max
      ? (number as number)
      : refuseField(name)
  }

/** A longitude or latitude. It may be a text, because some forms send what was typed. */
export const degrees =
  (max: 90 | 180): Reader<number> =>
  (value, name) => {
    const number = typeof value === 'string' ? Number(value.trim() || NaN) : value
    return typeof number === 'number' && Math.abs(number) <= max ? number : refuseField(name)
  }

export const id: Reader<number> = integer(1, Number.MAX_SAFE_INTEGER)

const existing =
  <Key extends Id>() =>
  <T extends object>(table: (call: Call) => Table<T>): Reader<Key> =>
  (value, _name, call) => {
    const rows = table(call)
    return rows.get(value)[rows.key] as Key
  }

/** The numeric id of an existing record that this caller may use. */
export const idIn = existing<number>()

/** The same for records whose id is a code. */
export const codeIn = existing<string>()

/** 1 or 0, from 1, 0, true or false, also as texts. */
export const flag: Reader<0 | 1> = (value, name) => {
  const text = String(value)
  if (text === '1' || text === 'true') return 1
  return text === '0' || text === 'false' ? 0 : refuseField(name)
}

export const yesNo: Reader<boolean> = (value, name, call) => flag(value, name, call) === 1

const codesOf = (table: object): Id[] =>
  Object.keys(table).map((code) => (/^\d+$/.test(code) ? Number(code) : code))

/** One code of a code table or a list. */
export const oneOf =
  <Code extends Id>(codes: readonly Code[] | Readonly<Record<Code, unknown>>): Reader<Code> =>
  (value, name) => {
    const allowed = (Array.isArray(codes) ? codes : codesOf(codes)) as Code[]
    return allowed.find((code) => String(code) === String(value)) ?? refuseField(name)
  }

/** A text that isn't empty, trimmed. */
export const text =
  (max: number): Reader<string> =>
  (value, name) => {
    const trimmed = typeof value === 'string' ? value.trim() : ''
    if (trimmed.length > max) throw new TooLong(`内容太长（最多 ${max} 个字）：${trimmed.slice(0, 10)}…`)
    return trimmed || refuseField(name)
  }

/** A record's id, as text, where it can be a number or a code. */
export const idText: Reader<string> = (value, name, call) =>
  text(60)(typeof value === 'number' ? String(value) : value, name, call)

/** A text that isn't trimmed, such as a password. */
export const untrimmedText =
  (min: number, max: number): Reader<string> =>
  (value, name) =>
    typeof value === 'string' && value.length >= min && value.length <= max ? value : refuseField(name)

export const matching =
  (pattern: RegExp): Reader<string> =>
  (value, name) =>
    typeof value === 'string' && pattern.test(value) ? value : refuseField(name)

export const mobile = matching(MOBILE_PATTERN)

/** "08:30" */
export const clock = matching(/^([01]\d|2[0-3]):[0-5]\d$/)

/** "2027-01-31" */
export const day: Reader<string> = (value, name) => (isDay(value) ? value : refuseField(name))

const isEmpty = (value: unknown) => value === undefined || value === null || value === ''

/** The field may be missing or empty. It is then cleared, or set to `otherwise`. */
export function optional<T>(read: Reader<T>): Reader<T | undefined>
export function optional<T, Otherwise>(read: Reader<T>, otherwise: Otherwise): Reader<T | Otherwise>
export function optional<T>(read: Reader<T>, otherwise?: unknown): Reader<unknown> {
  return (value, name, call) => (isEmpty(value) ? otherwise : read(value, name, call))
}

/** A field that the request sends under another name. */
export const sentAs =
  <T>(name: string, read: Reader<T>): Reader<T> =>
  (_value, _name, call) =>
    read(call.input[name], name, call)

export const arrayOf =
  <T>(read: Reader<T>, max = 500): Reader<T[]> =>
  (value, name, call) =>
    Array.isArray(value) && value.length <= max
      ? value.map((one) => read(one, name, call))
      : refuseField(name)

/** A field that is sent as JSON text. */
export const fromJson =
  <T>(read: Reader<T>): Reader<T> =>
  (value, name, call) => {
    let content: unknown
    try {
      content = JSON.parse(String(value))
    } catch {
      return refuseField(name)
    }
    return read(content, name, call)
  }

/** A list that is sent and stored as JSON text, such as "[1,2]". */
export const jsonList =
  (read: Reader<Id>): Reader<string> =>
  (...args) =>
    JSON.stringify(fromJson(arrayOf(read))(...args))

/** A field that is an object with fields of its own. */
export const objectOf =
  <T extends object>(fields: Fields<T>): Reader<T> =>
  (value, name, call) =>
    value && typeof value === 'object' ? fieldsFrom(value, fields, call) : refuseField(name)

/** Refuses invalid values with a sentence for the user in place of the general message. */
export const withMessage =
  <T>(sentence: string, read: Reader<T>): Reader<T> =>
  (value, name, call) => {
    try {
      return read(value, name, call)
    } catch (error) {
      if (error instanceof Refusal && !(error instanceof TooLong)) refuse(sentence)
      throw error
    }
  }
