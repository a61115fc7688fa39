import { type Cents, yuanOf } from '@/core/lib/money'
import type { PayMethod } from '@/core/records/orders'
import type { LineOutcome, UnsoldStatus } from '../shared/sellLine'
import type { WindowSaleResult } from '../shared/ticketPage'

export interface CheckoutFailure {
  key: string
  name: string
  status: UnsoldStatus
  error: string
}

/** The attempt to sell one line in a checkout. */
export interface LineAttempt {
  key: string
  name: string
  /** The line's sum on the seller's screen. */
  amountCent: Cents
  payMethod: PayMethod
  outcome: LineOutcome
}

export interface SaleOutcome {
  results: WindowSaleResult[]
  failures: CheckoutFailure[]
  voiceText: string
  /** Cash to give back now. */
  changeCent: Cents
  /** Cash that stays in the till for lines whose result is unknown. */
  heldCent: Cents
}

export const soldAmountOf = (results: WindowSaleResult[]): number =>
  results.reduce((sum, { amountCent }) => sum + amountCent, 0)

export const soldTicketCountOf = (results: WindowSaleResult[]): number =>
  results.reduce((sum, { qty }) => sum + qty, 0)

/** Combines the outcomes of all lines. `cashCent` is all the cash that the customer has paid. */
export function saleOutcomeOf(attempts: LineAttempt[], cashCent: Cents): SaleOutcome {
  const sale: SaleOutcome = { results: [], failures: [], voiceText: '', changeCent: 0, heldCent: 0 }
  let restCent = cashCent
  for (const { key, name, amountCent, payMethod, outcome } of attempts) {
    const isCash = payMethod === 'cash'
    if (outcome.status === 'sold') {
      sale.results.push(outcome.result)
      if (isCash) restCent -= outcome.result.amountCent
      sale.voiceText = outcome.voiceText || sale.voiceText
    } else {
      sale.failures.push({ key, name, ...outcome })
      if (isCash && outcome.status === 'unknown') sale.heldCent += amountCent
    }
  }
  sale.changeCent = Math.max(0, restCent - sale.heldCent)
  return sale
}

/** The text that is spoken after tickets were sold. */
export function saleAnnouncement({ results, failures, voiceText, changeCent }: SaleOutcome): string {
  const names = [...new Set(results.map(({ ticketTypeName }) => ticketTypeName).filter(Boolean))]
  const types = names.length > 2 ? `${names[0]}等 ${names.length} 种票` : names.join('、')
  const change = changeCent ? `，找零 ${yuanOf(changeCent)} 元` : ''
  const sentence =
    voiceText.trim() ||
    `出票成功，${types}共 ${soldTicketCountOf(results)} 张，应收 ${yuanOf(soldAmountOf(results))} 元${change}`
  const failureText = failures.some(({ status }) => status === 'unknown') ? '结果未知' : '未出票'
  return failures.length ? `${sentence}。另有 ${failures.length} 个票型${failureText}` : sentence
}
