import { type Cents, yuanOf } from '@/core/lib/money'
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { plainCertNo, plainNumber } from '@/core/lib/typed'
import { newUuid } from '@/core/lib/uuid'
import { useAuthStore } from '@/core/session/auth'
import type { SaleLine } from '../shared/cart'
import { mayGiveUp } from '../shared/giveUp'
import { newSum, orderedBy, sellLine, type Selling } from '../shared/sellLine'
import { loadOpenSale, quotaLeft, saveOpenSale, type SoldType } from './handheldDb'
import { noteSale, sellOffline, type Wish } from './offlineWork'
import type { Station } from './station'

export const MOST_TICKETS = 20

interface SaleForm {
  ticketTypeId?: number
  qty: number
  idNo: string
  phone: string
  name: string
}

const WALK_IN = '现场游客'

const blankHolder = () => ({ qty: 1, idNo: '', phone: '', name: '' })

/** What keeps a sale from being made, here as well as in the books after an upload. */
function saleFault({ idNo, phone }: SaleForm, type: SoldType | undefined): string | undefined {
  if (!type) return '请选择票型'
  if (!idNo.trim() && !phone.trim()) return '请填身份证号或手机号'
  if (type.needRealname && !idNo.trim()) return `「${type.name}」需要实名，请填证件号`
  return undefined
}

function wishOf({ qty, idNo, phone, name }: SaleForm, type: SoldType): Wish {
  const holder = {
    name: name.trim() || WALK_IN,
    idNo: plainCertNo(idNo),
    phone: plainNumber(phone),
    certType: idNo.trim() ? 'idcard' : 'phone',
  }
  return { type, qty, holder }
}

const lineOf = ({ type, qty, holder }: Wish): SaleLine => ({
  key: newUuid(),
  ticketTypeId: type.ticketTypeId,
  name: type.name,
  priceCent: type.priceCent,
  qty,
  // The holder is sent with every type: it is how the tickets are found again.
  needRealname: true,
  certs: Array.from({ length: qty }, () => ({ ...holder })),
  bookDate: '',
  slot: '',
  channel: 'handheld',
})

/** The form from which an order came, so that one press sends it again. */
function formOf({ ticketTypeId, qty, certs: [holder] }: SaleLine): SaleForm {
  const { name = '', idNo = '', phone = '' } = holder ?? {}
  return { ticketTypeId, qty, idNo, phone, name: name === WALK_IN ? '' : name }
}

const isSameOrder = (a: SaleLine, b: SaleLine) =>
  JSON.stringify(orderedBy(a)) === JSON.stringify(orderedBy(b))

/** A line is one order, and its own key: sent again after a reload, it is still the same order. */
const withLineKey: Selling['withKey'] = (key, _content, call) => call(String(key))

export interface Sold {
  ticketNo: string
  orderNo: string
  amountCent: Cents
  offline: boolean
}

/** One customer's sale. What it came to stays in sight until the next one. */
export function useSale(station: Station) {
  const auth = useAuthStore()
  const { userId } = auth
  /** How far an order with the service has come, also before the page was loaded anew. */
  const line = ref(loadOpenSale(userId))
  const form = reactive<SaleForm>(line.value ? formOf(line.value) : blankHolder())
  const sold = shallowRef<Sold>()
  const problem = ref(
    line.value ? `上一笔「${line.value.name}」${line.value.qty} 张尚未完成，请重试确认` : '',
  )

  /** With that of the order that was begun, which the office may have taken off sale since. */
  const types = computed<readonly SoldType[]>(() => {
    const open = line.value
    if (!open || station.types.some((one) => one.ticketTypeId === open.ticketTypeId)) return station.types
    const own = { ...open, priceYuan: yuanOf(open.priceCent), sellable: false, needRealname: false }
    return [...station.types, own]
  })
  const type = computed(() => types.value.find((one) => one.ticketTypeId === form.ticketTypeId))
  /** The order that was begun, as long as the form still asks for it. */
  const begun = computed(() => {
    const isAsked = line.value && type.value && isSameOrder(line.value, lineOf(wishOf(form, type.value)))
    return isAsked ? line.value : undefined
  })
  // An order that stands keeps its price.
  const dueCent = computed(() => ((begun.value ?? type.value)?.priceCent ?? 0) * form.qty)
  const isUnknown = computed(() => !!begun.value?.unknown)
  const left = computed(() => type.value && quotaLeft(station.quotas, type.value.ticketTypeId))

  watch(
    () => station.types,
    // One that is sold no more is never replaced by another behind the seller's back.
    (types) => void (form.ticketTypeId ??= types[0]?.ticketTypeId),
    { immediate: true },
  )
  watch(type, (now, before) => {
    // An order that stands keeps its price; whoever is about to pay was told the old one.
    if (begun.value || !now || now.ticketTypeId !== before?.ticketTypeId) return
    if (now.priceCent !== before.priceCent)
      problem.value = newSum(before.priceCent * form.qty, now.priceCent * form.qty)
  })

  function keepLine(open?: SaleLine): void {
    line.value = open
    try {
      saveOpenSale(userId, open)
    } catch {
      // A full machine still sells; only a reload would forget the order.
    }
  }

  /** Asks before something is sold beside an order of which nobody knows whether it is paid. */
  async function leaveUnknown(action: Parameters<typeof mayGiveUp>[1]): Promise<boolean> {
    if (line.value && !(await mayGiveUp([line.value], action))) return false
    if (line.value) keepLine()
    return true
  }

  async function sellOnline(wish: Wish): Promise<Sold | undefined> {
    const wanted = lineOf(wish)
    if (!line.value || !isSameOrder(line.value, wanted)) {
      if (!(await leaveUnknown('接待下一位游客'))) return undefined
      line.value = wanted
    }
    const open = line.value
    // Written down before it is sent: the page may not live to see the answer.
    open.unknown = true
    keepLine(open)
    const end = await sellLine(open, { payMethod: 'cash', withKey: withLineKey })
    // A session that ended says nothing about an earlier try.
    if (!auth.isLogin) return undefined
    open.unknown = end.end === 'unknown'
    if (end.end === 'repriced') station.reprice(open.ticketTypeId, open.priceCent)
    // What was refused, or cancelled meanwhile, is another order the next time.
    keepLine(end.end === 'sold' || (end.end === 'refused' && !open.order) ? undefined : open)
    if (end.end !== 'sold') {
      problem.value = end.error
      return undefined
    }
    const { orderNo, qrcode, amountCent } = end.result
    noteSale(wish, station, orderNo)
    return { ticketNo: qrcode ? `TK${orderNo}` : '', orderNo, amountCent, offline: false }
  }

  async function sellHere(wish: Wish): Promise<Sold | undefined> {
    if (!(await leaveUnknown('离线出票'))) return undefined
    // What is off sale was only there for the order that has been given up.
    problem.value = saleFault(form, type.value) ?? ''
    if (problem.value) return undefined
    const done = sellOffline(wish, station)
    station.refresh()
    if ('refusal' in done) {
      problem.value = done.refusal
      return undefined
    }
    return { ...done, orderNo: '', amountCent: wish.type.priceCent * wish.qty, offline: true }
  }

  /** The next customer starts on a clean form. What was typed or read for them during a slow sale stays. */
  function clear(asked: SaleForm): void {
    const isOld = (field: string) => form[field as keyof SaleForm] === asked[field as keyof SaleForm]
    const blank = Object.entries(blankHolder()).filter(([field]) => isOld(field))
    Object.assign(form, Object.fromEntries(blank))
  }

  async function sell(): Promise<void> {
    // What was begun is finished as it was, also when its type needs real names since.
    problem.value = (!begun.value && saleFault(form, type.value)) || ''
    // The last sale stays in sight until the next one really begins: its money was taken.
    if (problem.value) return
    sold.value = undefined
    const asked = { ...form }
    const wish = wishOf(asked, type.value!)
    sold.value = await (navigator.onLine ? sellOnline(wish) : sellHere(wish))
    if (sold.value) clear(asked)
  }

  return { form, types, type, dueCent, isUnknown, left, sold, problem, sell, leaveUnknown }
}
