import { defineStore } from 'pinia'
import { computed, ref, watch } from 'vue'
import { clockTime } from '@/core/lib/dates'
import { type Cents, yuanOf } from '@/core/lib/money'
import type { OrderCert, PayMethod, TicketOrderCreated, TicketOrderPayRequest } from '@/core/records/orders'
import type { TicketTypeOnSale } from '@/core/records/tickets'
import { useAuthStore } from '@/core/session/auth'
import { useRequestKeys } from '@/core/use/idempotency'
import { useUnloadQuestion } from '@/core/use/leaveQuestion'
import type { LineOutcome } from './sellLine'

type CardFields = Pick<TicketTypeOnSale, 'category' | 'isCard' | 'cardKind' | 'cardKindDesc' | 'maxMembers'>

/** State of a line whose sale is not finished. A retry continues from here. */
interface UnfinishedSale {
  /** The created order. `content` is the request as JSON, to see whether the line has changed since. */
  order?: TicketOrderCreated & { content: string }
  /** The payment request. If its response was lost, the retry must send exactly the same one. */
  payment?: TicketOrderPayRequest & { payMethod: PayMethod }
  /** No response arrived: the line may be sold and paid for. */
  unknown?: boolean
  /** Payment method of a line whose result is unknown. Cash stays in the till until the result is known. */
  paidBy?: PayMethod
  /**
   * Copy of the line, made when its quantity was changed while the result was unknown. It is restored when the old
   * quantity is set again.
   */
  lineBeforeChange?: SaleLine
}

/** A line of the cart. Each line becomes one ticket order. */
export interface SaleLine extends CardFields, UnfinishedSale {
  key: string
  ticketTypeId: number
  name: string
  priceCent: Cents
  qty: number
  /** Each ticket needs a holder with name and ID number. */
  needRealname: boolean | number
  bookDate: string
  /** Time slot of the visit. When empty, the service chooses one with enough tickets left. */
  slot: string
  /** The holders: one entry per ticket, also when no names are needed. */
  certs: OrderCert[]
  channel: string
  /** Stock at the time when the line was added. */
  stockLeft?: number
}

export interface WindowCartLine extends SaleLine {
  /** Number of the customer who buys the line. Customers are counted from 1. */
  customer: number
  /** Time of day at which that customer left, such as "09:30:15". */
  leftAt?: string
}

export type NewCartLine = Omit<
  WindowCartLine,
  'key' | 'customer' | 'leftAt' | 'certs' | 'channel' | keyof UnfinishedSale
> & {
  /** Default: 'window'. */
  channel?: string
}

let lineCount = 0

const blankCert = (): OrderCert => ({ name: '', idNo: '', phone: '', certType: 'idcard' })

export const ticketCountOf = (lines: WindowCartLine[]): number => lines.reduce((sum, { qty }) => sum + qty, 0)

export const sumOf = (lines: SaleLine[]): number =>
  lines.reduce((sum, { qty, priceCent }) => sum + qty * priceCent, 0)

/** The sum that still has to be paid. Lines with an unknown result are left out: they may be paid already. */
export const unpaidSumOf = (lines: SaleLine[]): Cents => sumOf(lines.filter(({ unknown }) => !unknown))

export const paidSumOf = (lines: SaleLine[], method: PayMethod): Cents =>
  sumOf(lines.filter(({ paidBy }) => paidBy === method))

const copyOf = (line: SaleLine): SaleLine => ({
  ...line,
  certs: line.certs.map((cert) => ({ ...cert })),
  lineBeforeChange: undefined,
})

const isComplete = ({ name, idNo }: OrderCert): boolean => !!name && !!idNo

/** The cart of a window, or of a kiosk's visitor. It exists only in memory, so a reload empties it. */
export const useCartStore = defineStore('cart', () => {
  const lines = ref<WindowCartLine[]>([])
  /** Number of the current customer. */
  const customer = ref(1)

  const isEmpty = computed(() => lines.value.length === 0)
  const linesOf = (customerNumber?: number) => lines.value.filter((line) => line.customer === customerNumber)
  const currentLines = computed(() => linesOf(customer.value))
  /**
   * The lines of the next checkout. It sells to one customer only: to the current one or, if they have no lines, to
   * the first of the customers who have left.
   */
  const checkoutLines = computed(() =>
    currentLines.value.length ? currentLines.value : linesOf(lines.value[0]?.customer),
  )
  /** Some tickets may be paid for, but no response confirmed it. */
  const hasUnknown = computed(() => lines.value.some(({ unknown }) => unknown))
  const totalQty = computed(() => ticketCountOf(checkoutLines.value))
  const totalCent = computed(() => sumOf(checkoutLines.value))
  const totalYuan = computed(() => yuanOf(totalCent.value))
  const incompleteLines = computed(() =>
    lines.value.filter(
      ({ needRealname, certs, qty }) => needRealname && certs.filter(isComplete).length < qty,
    ),
  )

  // A reload would also lose lines that may be paid for, and the customer would pay for them twice.
  useUnloadQuestion(() => !isEmpty.value)

  // The keys belong to the store, like the lines, so that any screen can repeat an order whose response was lost.
  const { withKey, clearKeys } = useRequestKeys()

  const lineOf = (key: string) => lines.value.find((line) => line.key === key)

  /** Adds or removes holders at the end of the list until there is one per ticket. */
  function syncCerts(line: WindowCartLine): void {
    const count = Math.max(0, Number(line.qty) || 0)
    while (line.certs.length < count) line.certs.push(blankCert())
    line.certs.length = count
  }

  /**
   * Adds tickets to the current customer's line of the same type, date and slot, or as a new line. Lines that were
   * ordered already are not changed.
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
      const key = `L${++lineCount}_${Date.now()}`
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
      // With a new quantity the line is a new order. With the old quantity it is the old order again, whose
      // result may still be unknown.
      const oldLine = line.lineBeforeChange?.qty === count ? line.lineBeforeChange : undefined
      if (line.unknown) line.lineBeforeChange = copyOf(line)
      Object.assign(line, { unknown: false, payment: undefined, paidBy: undefined }, oldLine)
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

  /** Updates a line after its checkout: a sold line is removed, any other stays for a retry. */
  function settle(line: WindowCartLine, { status }: LineOutcome, payMethod?: PayMethod): void {
    line.unknown = status === 'unknown'
    line.paidBy = line.unknown ? payMethod : undefined
    if (status === 'sold') remove(line.key)
  }

  /** Removes the lines of the customer who leaves, except those with an unknown result, which may be paid for. */
  function nextCustomer(): void {
    lines.value = lines.value.filter(({ unknown }) => unknown)
    for (const line of lines.value) line.leftAt ??= clockTime()
    customer.value++
  }

  function clear(): void {
    lines.value = []
    clearKeys()
  }

  function clearCerts(): void {
    for (const line of lines.value) {
      line.certs = []
      syncCerts(line)
    }
  }

  // A session can expire. The same seller gets the cart back after signing in; for any other user it is cleared.
  const auth = useAuthStore()
  let owner = auth.userId
  watch(
    () => auth.userId,
    (userId) => {
      if (userId === null || userId === owner) return
      // `owner` is null on a kiosk that signs in only at the payment. The visitor's cart must then stay.
      if (owner !== null) clear()
      owner = userId
    },
  )

  return {
    lines,
    customer,
    isEmpty,
    currentLines,
    checkoutLines,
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
