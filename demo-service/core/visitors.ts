/*
 * Invents visitors with well-formed ID numbers for seeds and card readers, checks such numbers,
 * and masks names and numbers for display. `makeVisitor` and `isIdNumber` share `checkDigit`, so
 * invented numbers pass the check.
 */
import { createDice, type Dice } from './dice'

export { maskPhone } from '../../src/core/lib/phone'

const SURNAMES = '王李张刘陈杨赵黄周吴徐孙胡朱高林何郭马罗'
const GIVEN_NAMES = [
  '子涵',
  '雨桐',
  '浩然',
  '欣怡',
  '建国',
  '秀英',
  '思远',
  '佳琪',
  '明',
  '丽',
  '晓峰',
  '静',
  '宇轩',
  '梓萱',
  '志强',
  '婷',
]
const REGIONS = ['110105', '310104', '320106', '330106', '350203', '440305', '510107', '370202']
const WEIGHTS = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2]

/**
 * The weighted sum modulo 11 picks one of eleven characters: remainder 0 gives 1, remainder 2
 * gives X.
 */
const checkDigit = (digits: string) =>
  '10X98765432'[[...digits].reduce((sum, digit, i) => sum + Number(digit) * WEIGHTS[i]!, 0) % 11]!

export const isIdNumber = (text: string): boolean =>
  /^\d{17}[\dX]$/.test(text) && checkDigit(text.slice(0, 17)) === text[17]

export interface Person {
  name: string
  idNo: string
  phone: string
}

/** Invents a visitor for seeds. */
export function makeVisitor(dice: Dice): Person {
  const digits = (count: number) => Array.from({ length: count }, () => dice.below(10)).join('')
  const twoDigits = (value: number) => String(value).padStart(2, '0')
  // Days stop at 28, so the date exists in every month.
  const born = `${1950 + dice.below(60)}${twoDigits(1 + dice.below(12))}${twoDigits(1 + dice.below(28))}`
  const body = dice.pick(REGIONS) + born + digits(3)
  return {
    name: dice.pick([...SURNAMES]) + dice.pick(GIVEN_NAMES),
    idNo: body + checkDigit(body),
    phone: `1${dice.pick(['3', '5', '7', '8', '9'])}${digits(9)}`,
  }
}

/** What a card reader reads from an ID card. The same number always gives the same person. */
export function personOf(idNo: string, today: string) {
  // Subtracting dates written as numbers counts full years: 20270310 - 19900311 = 369999, so 36 on
  // the day before the 37th birthday.
  const born = idNo.slice(6, 14)
  return {
    name: makeVisitor(createDice(Number(idNo.slice(6, 17)) | 0)).name,
    idNo,
    gender: Number(idNo[16]) % 2 ? '男' : '女',
    age: Math.floor((Number(today.replaceAll('-', '')) - Number(born)) / 10_000),
  }
}

/** The first character, then asterisks. */
export function maskName(name = ''): string {
  // A generated name, such as "游客0009", isn't personal data.
  if (/^游客\d+$/.test(name)) return name
  // Spreading splits by whole characters, even those of two code units; an empty name stays empty.
  const [first = '', ...others] = name
  return first + '*'.repeat(others.length)
}
/**
 * Numbers of up to 10 characters come back unmasked, as the ten kept characters would show them
 * whole.
 */
export const maskId = (idNo = '') =>
  idNo.length > 10 ? `${idNo.slice(0, 6)}********${idNo.slice(-4)}` : idNo
