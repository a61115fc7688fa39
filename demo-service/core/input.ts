/*
 * What comes in is read field by field, and nonsense is refused at the border. A description names the
 * fields that a call may write; whatever else a request carries is dropped:
 *
 *     const ticketType: Fields<TicketTypeWrite> = {
 *       name: saying('请输入票型名称', text(60)),
 *       category: oneOf(TICKET_CATEGORIES),
 *       priceCent: cents,
 *       validityDays: optional(whole(1, 3650), null),
 *     }
 *
 * The screen owns the fields of its description: an optional one that it leaves out is cleared. What
 * the screen never sends isn't described, and stays as it is.
 */
import { MOBILE_PATTERN, type Id } from '../../src/core/records/common'
import type { Call } from './call'
import { isDay } from './days'
import { Refusal, refuse } from './refusal'
import type { Table } from './world'

/** Gives the value of a field, or refuses what it can't be. */
export type Reader<T> = (value: unknown, name: string, call: Call) => T

export type Fields<T> = { [K in keyof T]-?: Reader<T[K]> }

const wrong = (name: string): never => refuse(`提交的内容不正确：${name}`)

/** Says so itself, also where a field has a sentence for whoever leaves it empty. */
class TooLong extends Refusal {}

export function fieldsFrom<T extends object>(input: unknown, fields: Fields<T>, call: Call): T {
  const given = input as Record<string, unknown>
  const readers = Object.entries<Reader<unknown>>(fields)
  return Object.fromEntries(readers.map(([name, read]) => [name, read(given[name], name, call)])) as T
}

/** Whole cents. A text is refused: it could as well mean yuan. */
export const cents: Reader<number> = (value, name) =>
  Number.isSafeInteger(value) && (value as number) >= 0 ? (value as number) : wrong(name)

/** Yuan with at most two decimals, as the commerce services take money. */
export const yuan: Reader<number> = (value, name) =>
  typeof value === 'number' && value >= 0 && Number(value.toFixed(2)) === value ? value : wrong(name)

/** A whole number in a range; a query carries it as text. */
export const whole =
  (least = 0, most = 999_999): Reader<number> =>
  (value, name) => {
    const number = typeof value === 'string' && /^-?\d+$/.test(value) ? Number(value) : value
    return Number.isSafeInteger(number) && (number as number) >= least && (number as number) <= most
      ? (number as number)
      : wrong(name)
  }

/** A longitude or latitude, which some forms send as it was typed. */
export const degrees =
  (most: 90 | 180): Reader<number> =>
  (value, name) => {
    const number = typeof value === 'string' ? Number(value.trim() || NaN) : value
    return typeof number === 'number' && Math.abs(number) <= most ? number : wrong(name)
  }

export const id: Reader<number> = whole(1, Number.MAX_SAFE_INTEGER)

const known =
  <Key extends Id>() =>
  <T extends object>(table: (call: Call) => Table<T>): Reader<Key> =>
  (value, _name, call) => {
    const rows = table(call)
    return rows.get(value)[rows.key] as Key
  }

/** The number of a record that the table has for this caller. */
export const idIn = known<number>()

/** The same for records that are known by a code. */
export const codeIn = known<string>()

/** Yes or no as 1 or 0, however it is written. */
export const flag: Reader<0 | 1> = (value, name) => {
  const text = String(value)
  return text === '1' || text === 'true' ? 1 : text === '0' || text === 'false' ? 0 : wrong(name)
}

export const yesNo: Reader<boolean> = (value, name, call) => flag(value, name, call) === 1

const codesOf = (table: object): Id[] =>
  Object.keys(table).map((code) => (/^\d+$/.test(code) ? Number(code) : code))

/** One code of a code table, or of a list. */
export const oneOf =
  <Code extends Id>(codes: readonly Code[] | Readonly<Record<Code, unknown>>): Reader<Code> =>
  (value, name) => {
    const known = (Array.isArray(codes) ? codes : codesOf(codes)) as Code[]
    return known.find((code) => String(code) === String(value)) ?? wrong(name)
  }

/** A text that says something, without blanks around it. */
export const text =
  (most: number): Reader<string> =>
  (value, name) => {
    const trimmed = typeof value === 'string' ? value.trim() : ''
    if (trimmed.length > most) throw new TooLong(`内容太长（最多 ${most} 个字）：${trimmed.slice(0, 10)}…`)
    return trimmed || wrong(name)
  }

/** A record's number or code where it may be either, as text. */
export const key: Reader<string> = (value, name, call) =>
  text(60)(typeof value === 'number' ? String(value) : value, name, call)

/** A text with its blanks: a password. */
export const asTyped =
  (least: number, most: number): Reader<string> =>
  (value, name) =>
    typeof value === 'string' && value.length >= least && value.length <= most ? value : wrong(name)

/** A text of a given shape. */
export const matching =
  (pattern: RegExp): Reader<string> =>
  (value, name) =>
    typeof value === 'string' && pattern.test(value) ? value : wrong(name)

export const mobile = matching(MOBILE_PATTERN)

/** "08:30" */
export const clock = matching(/^([01]\d|2[0-3]):[0-5]\d$/)

/** "2027-01-31" */
export const day: Reader<string> = (value, name) => (isDay(value) ? value : wrong(name))

const isEmpty = (value: unknown) => value === undefined || value === null || value === ''

/** May be left out or empty; then it is cleared, or gets the value that stands for nothing. */
export function optional<T>(read: Reader<T>): Reader<T | undefined>
export function optional<T, Otherwise>(read: Reader<T>, otherwise: Otherwise): Reader<T | Otherwise>
export function optional<T>(read: Reader<T>, otherwise?: unknown): Reader<unknown> {
  return (value, name, call) => (isEmpty(value) ? otherwise : read(value, name, call))
}

/** A field that travels under another name than its record's. */
export const sentAs =
  <T>(name: string, read: Reader<T>): Reader<T> =>
  (_value, _name, call) =>
    read(call.input[name], name, call)

export const many =
  <T>(read: Reader<T>, most = 500): Reader<T[]> =>
  (value, name, call) =>
    Array.isArray(value) && value.length <= most ? value.map((one) => read(one, name, call)) : wrong(name)

/** A field that travels as a JSON text. */
export const fromJson =
  <T>(read: Reader<T>): Reader<T> =>
  (value, name, call) => {
    let content: unknown
    try {
      content = JSON.parse(String(value))
    } catch {
      return wrong(name)
    }
    return read(content, name, call)
  }

/** A list that travels, and is kept, as a JSON text: "[1,2]". */
export const jsonList =
  (read: Reader<Id>): Reader<string> =>
  (...given) =>
    JSON.stringify(fromJson(many(read))(...given))

/** Fields within a field. */
export const group =
  <T extends object>(fields: Fields<T>): Reader<T> =>
  (value, name, call) =>
    value && typeof value === 'object' ? fieldsFrom(value, fields, call) : wrong(name)

/** The same reader, with a sentence for the user who filled the field in wrongly. */
export const saying =
  <T>(sentence: string, read: Reader<T>): Reader<T> =>
  (value, name, call) => {
    try {
      return read(value, name, call)
    } catch (error) {
      if (error instanceof Refusal && !(error instanceof TooLong)) refuse(sentence)
      throw error
    }
  }
