import { defineStore } from 'pinia'
import { computed, ref, watch } from 'vue'
import { yuanOf } from '@/core/lib/money'
import type { OrderCert } from '@/core/records/orders'
import type { TicketTypeOnSale } from '@/core/records/tickets'
import { useAuthStore } from '@/core/session/auth'
import { useRequestKeys } from '@/core/use/idempotency'

type CardFields = Pick<TicketTypeOnSale, 'category' | 'isCard' | 'cardKind' | 'cardKindDesc' | 'maxMembers'>

/** A line of the cart becomes one ticket order. */
export interface WindowCartLine extends CardFields {
  key: string
  ticketTypeId: number
  name: string
  priceCent: number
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

export type NewCartLine = Omit<WindowCartLine, 'key' | 'certs' | 'channel'>

let linesMade = 0

const blankCert = (): OrderCert => ({ name: '', idNo: '', phone: '', certType: 'idcard' })

const isComplete = ({ name, idNo }: OrderCert): boolean => !!name && !!idNo

/** What a seller, or a visitor at the kiosk, has picked and not yet ordered. Nothing of it is stored. */
export const useCartStore = defineStore('cart', () => {
  const lines = ref<WindowCartLine[]>([])

  const isEmpty = computed(() => lines.value.length === 0)
  const totalQty = computed(() => lines.value.reduce((sum, { qty }) => sum + qty, 0))
  const totalCent = computed(() => lines.value.reduce((sum, { qty, priceCent }) => sum + qty * priceCent, 0))
  const totalYuan = computed(() => yuanOf(totalCent.value))
  const incompleteLines = computed(() =>
    lines.value.filter(
      ({ needRealname, certs, qty }) => needRealname && certs.filter(isComplete).length < qty,
    ),
  )

  // Kept beside the lines, so that an order without an answer is repeated safely from any screen.
  const { withKey, forget } = useRequestKeys()

  const lineOf = (key: string) => lines.value.find((line) => line.key === key)

  /** Makes the list of holders as long as the line has tickets; the last ones go first. */
  function syncCerts(line: WindowCartLine): void {
    const count = Math.max(0, Number(line.qty) || 0)
    while (line.certs.length < count) line.certs.push(blankCert())
    line.certs.length = count
  }

  /** Tickets of one type join one line only when they are for the same date and slot. */
  function add(fields: NewCartLine): WindowCartLine {
    const { ticketTypeId, bookDate, slot, qty } = fields
    let line = lines.value.find(
      (one) => one.ticketTypeId === ticketTypeId && one.bookDate === bookDate && one.slot === slot,
    )
    if (line) {
      Object.assign(line, fields, { qty: line.qty + qty })
    } else {
      const key = `L${++linesMade}_${Date.now()}`
      lines.value.push({ key, certs: [], channel: 'window', ...fields })
      line = lines.value.at(-1)!
    }
    syncCerts(line)
    return line
  }

  function setQty(key: string, qty: unknown): void {
    const line = lineOf(key)
    if (!line) return
    line.qty = Math.max(1, Math.trunc(Number(qty)) || 1)
    syncCerts(line)
  }

  function updateCert(key: string, holder: number, fields: Partial<OrderCert>): void {
    const cert = lineOf(key)?.certs[holder]
    if (cert) Object.assign(cert, fields)
  }

  function remove(key: string): void {
    lines.value = lines.value.filter((line) => line.key !== key)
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
      owner = userId
      clear()
    },
  )

  return {
    lines,
    isEmpty,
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
    clear,
    clearCerts,
  }
})
