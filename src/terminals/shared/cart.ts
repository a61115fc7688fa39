import { defineStore } from 'pinia'
import { computed, ref, watch } from 'vue'
import { clockTime } from '@/core/lib/dates'
import { type Cents, yuanOf } from '@/core/lib/money'
import type { OrderCert, PayMethod, TicketOrderCreated, TicketOrderPayRequest } from '@/core/records/orders'
import type { TicketTypeOnSale } from '@/core/records/tickets'
import { useAuthStore } from '@/core/session/auth'
import { useRequestKeys } from '@/core/use/idempotency'
import { useUnloadQuestion } from '@/core/use/leaveQuestion'
import type { LineEnd } from './sellLine'

type CardFields = Pick<TicketTypeOnSale, 'category' | 'isCard' | 'cardKind' | 'cardKindDesc' | 'maxMembers'>

/** How far a checkout has come with a line that it could not finish. */
interface OpenSale {
  /** Stands, and is not paid as far as anybody knows. */
  order?: TicketOrderCreated & { content: string }
  /** Was sent and got no answer: nothing else may be taken for this order. */
  payment?: TicketOrderPayRequest & { payMethod: PayMethod }
  /** Nobody answered: the line may be sold, and paid for. */
  unknown?: boolean
  /** How its customer paid then, or may have paid. Cash stays here until somebody knows. */
  paidBy?: PayMethod
  /** The line without an answer, as it was before its number of tickets changed. */
  before?: SaleLine
}

/** What becomes one ticket order. */
export interface SaleLine extends CardFields, OpenSale {
  key: string
  ticketTypeId: number
  name: string
  priceCent: Cents
  qty: number
  /** Each ticket needs a named holder. */
  needRealname: boolean | number
  bookDate: string
  /** Empty: the service chooses one with enough left. */
  slot: string
  /** One entry a ticket, whether names are needed or not. */
  certs: OrderCert[]
  channel: string
  /** What was left when the line was made. */
  stockLeft?: number
}

export interface WindowCartLine extends SaleLine {
  /** Whose it is, counted from the first customer of this run. */
  customer: number
  /** When that customer made room for the next one. */
  leftAt?: string
}

export type NewCartLine = Omit<
  WindowCartLine,
  'key' | 'customer' | 'leftAt' | 'certs' | 'channel' | keyof OpenSale
> & {
  /** The window when left out. */
  channel?: string
}

let linesMade = 0

const blankCert = (): OrderCert => ({ name: '', idNo: '', phone: '', certType: 'idcard' })

export const ticketsIn = (lines: WindowCartLine[]): number => lines.reduce((sum, { qty }) => sum + qty, 0)

export const sumOf = (lines: SaleLine[]): number =>
  lines.reduce((sum, { qty, priceCent }) => sum + qty * priceCent, 0)

/** What may have been paid for is not asked for again. */
export const unpaidIn = (lines: SaleLine[]): Cents => sumOf(lines.filter(({ unknown }) => !unknown))

export const paidIn = (lines: SaleLine[], method: PayMethod): Cents =>
  sumOf(lines.filter(({ paidBy }) => paidBy === method))

const isComplete = ({ name, idNo }: OrderCert): boolean => !!name && !!idNo

/** What a seller, or a visitor at the kiosk, has picked and not yet ordered. Nothing of it is stored. */
export const useCartStore = defineStore('cart', () => {
  const lines = ref<WindowCartLine[]>([])
  /** Who stands at the window. */
  const customer = ref(1)

  const isEmpty = computed(() => lines.value.length === 0)
  const linesOf = (whose?: number) => lines.value.filter((line) => line.customer === whose)
  const picked = computed(() => linesOf(customer.value))
  /** What the next checkout sells: it concerns one customer, and those who left wait until nobody stands here. */
  const due = computed(() => (picked.value.length ? picked.value : linesOf(lines.value[0]?.customer)))
  /** Some tickets may be paid for, and nobody knows. */
  const hasUnknown = computed(() => lines.value.some(({ unknown }) => unknown))
  const totalQty = computed(() => ticketsIn(due.value))
  const totalCent = computed(() => sumOf(due.value))
  const totalYuan = computed(() => yuanOf(totalCent.value))
  const incompleteLines = computed(() =>
    lines.value.filter(
      ({ needRealname, certs, qty }) => needRealname && certs.filter(isComplete).length < qty,
    ),
  )

  // A reload would forget what was picked, and a sale that may be paid for: the money would be taken again.
  useUnloadQuestion(() => !isEmpty.value)

  // Kept beside the lines, so that an order without an answer is repeated safely from any screen.
  const { withKey, forget } = useRequestKeys()

  const lineOf = (key: string) => lines.value.find((line) => line.key === key)

  /** Makes the list of holders as long as the line has tickets; the last ones go first. */
  function syncCerts(line: WindowCartLine): void {
    const count = Math.max(0, Number(line.qty) || 0)
    while (line.certs.length < count) line.certs.push(blankCert())
    line.certs.length = count
  }

  /**
   * Tickets of one type join one line only when they are for the same date and slot, and never one that
   * was ordered already.
   */
  function add(fields: NewCartLine): WindowCartLine {
    const { ticketTypeId, bookDate, slot, qty } = fields
    let line = lines.value.find(
      (one) =>
        one.ticketTypeId === ticketTypeId &&
        one.bookDate === bookDate &&
        one.slot === slot &&
        one.customer === customer.value &&
        !(one.unknown || one.order),
    )
    if (line) {
      line.qty += qty
    } else {
      const key = `L${++linesMade}_${Date.now()}`
      lines.value.push({ key, customer: customer.value, certs: [], channel: 'window', ...fields })
      line = lines.value.at(-1)!
    }
    syncCerts(line)
    return line
  }

  function setQty(key: string, qty: unknown): void {
    const line = lineOf(key)
    if (!line) return
    const count = Math.max(1, Math.trunc(Number(qty)) || 1)
    if (count !== line.qty) {
      // Another number of tickets is another order, which nobody has asked for yet; the old number is the old one.
      const old = line.before?.qty === count ? line.before : undefined
      if (line.unknown)
        line.before = { ...line, certs: line.certs.map((cert) => ({ ...cert })), before: undefined }
      Object.assign(line, { unknown: false, payment: undefined, paidBy: undefined }, old)
    }
    line.qty = count
    syncCerts(line)
  }

  function updateCert(key: string, holder: number, fields: Partial<OrderCert>): void {
    const cert = lineOf(key)?.certs[holder]
    if (cert) Object.assign(cert, fields)
  }

  function remove(key: string): void {
    lines.value = lines.value.filter((line) => line.key !== key)
  }

  /** A line's turn at the checkout is over: one that was sold leaves the cart at once, any other stays. */
  function settle(line: WindowCartLine, { end }: LineEnd, payMethod?: PayMethod): void {
    line.unknown = end === 'unknown'
    line.paidBy = line.unknown ? payMethod : undefined
    if (end === 'sold') remove(line.key)
  }

  /** What was refused goes with its customer. What may be paid for stays until somebody knows. */
  function nextCustomer(): void {
    lines.value = lines.value.filter(({ unknown }) => unknown)
    for (const line of lines.value) line.leftAt ??= clockTime()
    customer.value++
  }

  function clear(): void {
    lines.value = []
    forget()
  }

  function clearCerts(): void {
    for (const line of lines.value) {
      line.certs = []
      syncCerts(line)
    }
  }

  // A session can end by itself. Its seller finds the cart again, anybody else must not.
  const auth = useAuthStore()
  let owner = auth.userId
  watch(
    () => auth.userId,
    (userId) => {
      if (userId === null || userId === owner) return
      // A kiosk may sign in only at the payment, for the visitor who has picked already.
      if (owner !== null) clear()
      owner = userId
    },
  )

  return {
    lines,
    customer,
    isEmpty,
    picked,
    due,
    hasUnknown,
    totalQty,
    totalCent,
    totalYuan,
    incompleteLines,
    withKey,
    add,
    syncCerts,
    setQty,
    updateCert,
    remove,
    settle,
    nextCustomer,
    clear,
    clearCerts,
  }
})
