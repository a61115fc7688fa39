import { type Cents, yuanOf } from '@/core/lib/money'
import type { PayMethod } from '@/core/records/orders'
import type { LineEnd, Unsold } from '../shared/sellLine'
import type { WindowSaleResult } from '../shared/ticketPage'

export interface CheckoutFailure {
  key: string
  name: string
  end: Unsold
  error: string
}

/** One line's turn in a checkout. */
export interface LineTurn {
  key: string
  name: string
  /** What the seller saw. */
  amountCent: Cents
  payMethod: PayMethod
  end: LineEnd
}

export interface SaleOutcome {
  results: WindowSaleResult[]
  failures: CheckoutFailure[]
  voiceText: string
  /** Cash to hand back now. */
  changeCent: Cents
  /** Cash that stays here until it is known whether it paid for something. */
  heldCent: Cents
}

export const amountOf = (results: WindowSaleResult[]): number =>
  results.reduce((sum, { amountCent }) => sum + amountCent, 0)

export const ticketsOf = (results: WindowSaleResult[]): number =>
  results.reduce((sum, { qty }) => sum + qty, 0)

/** What a checkout came to, with all the customer's cash that lies here. */
export function outcomeOf(turns: LineTurn[], cashCent: Cents): SaleOutcome {
  const outcome: SaleOutcome = { results: [], failures: [], voiceText: '', changeCent: 0, heldCent: 0 }
  let restCent = cashCent
  for (const { key, name, amountCent, payMethod, end } of turns) {
    const isCash = payMethod === 'cash'
    if (end.end === 'sold') {
      outcome.results.push(end.result)
      if (isCash) restCent -= end.result.amountCent
      outcome.voiceText = end.voiceText || outcome.voiceText
    } else {
      outcome.failures.push({ key, name, ...end })
      if (isCash && end.end === 'unknown') outcome.heldCent += amountCent
    }
  }
  outcome.changeCent = Math.max(0, restCent - outcome.heldCent)
  return outcome
}

/** What is spoken when tickets were issued. */
export function saleAnnouncement({ results, failures, voiceText, changeCent }: SaleOutcome): string {
  const names = [...new Set(results.map(({ ticketTypeName }) => ticketTypeName).filter(Boolean))]
  const types = names.length > 2 ? `${names[0]}等 ${names.length} 种票` : names.join('、')
  const change = changeCent ? `，找零 ${yuanOf(changeCent)} 元` : ''
  const sentence =
    voiceText.trim() ||
    `出票成功，${types}共 ${ticketsOf(results)} 张，应收 ${yuanOf(amountOf(results))} 元${change}`
  const word = failures.some(({ end }) => end === 'unknown') ? '结果未知' : '未出票'
  return failures.length ? `${sentence}。另有 ${failures.length} 个票型${word}` : sentence
}
