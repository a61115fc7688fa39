import { type Cents, yuanOf } from '@/core/lib/money'
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { plainCertNo, plainNumber } from '@/core/lib/typed'
import { newUuid } from '@/core/lib/uuid'
import { useAuthStore } from '@/core/session/auth'
import type { SaleLine } from '../shared/cart'
import { confirmGiveUp } from '../shared/confirmGiveUp'
import { priceChangeText, orderContentOf, sellLine, type SellOptions } from '../shared/sellLine'
import { loadUnfinishedSale, quotaLeft, saveUnfinishedSale, type SoldType } from './handheldDb'
import { recordOnlineSale, sellOffline, type SaleRequest } from './offlineWork'
import type { Station } from './station'

export const MAX_TICKETS = 20

interface SaleForm {
  ticketTypeId?: number
  qty: number
  idNo: string
  phone: string
  name: string
}

const WALK_IN = '现场游客'

const blankHolder = () => ({ qty: 1, idNo: '', phone: '', name: '' })

/** Why the form can't be sold. The service checks the same rules when offline sales are uploaded. */
function saleFault({ idNo, phone }: SaleForm, type: SoldType | undefined): string | undefined {
  if (!type) return '请选择票型'
  if (!idNo.trim() && !phone.trim()) return '请填身份证号或手机号'
  if (type.needRealname && !idNo.trim()) return `「${type.name}」需要实名，请填证件号`
  return undefined
}

function requestOf({ qty, idNo, phone, name }: SaleForm, type: SoldType): SaleRequest {
  const holder = {
    name: name.trim() || WALK_IN,
    idNo: plainCertNo(idNo),
    phone: plainNumber(phone),
    certType: idNo.trim() ? 'idcard' : 'phone',
  }
  return { type, qty, holder }
}

const lineOf = ({ type, qty, holder }: SaleRequest): SaleLine => ({
  key: newUuid(),
  ticketTypeId: type.ticketTypeId,
  name: type.name,
  priceCent: type.priceCent,
  qty,
  // Holders are sent with every type, because the tickets are found by the holder's number.
  needRealname: true,
  certs: Array.from({ length: qty }, () => ({ ...holder })),
  bookDate: '',
  slot: '',
  channel: 'handheld',
})

/** Restores the form of an unfinished order, so that the seller can repeat it with one click. */
function formOf({ ticketTypeId, qty, certs: [holder] }: SaleLine): SaleForm {
  const { name = '', idNo = '', phone = '' } = holder ?? {}
  return { ticketTypeId, qty, idNo, phone, name: name === WALK_IN ? '' : name }
}

const isSameOrder = (a: SaleLine, b: SaleLine) =>
  JSON.stringify(orderContentOf(a)) === JSON.stringify(orderContentOf(b))

/** Uses the line's key as request key, so that a repeated order has the same key also after a reload. */
const withLineKey: SellOptions['withKey'] = (key, _content, call) => call(String(key))

export interface Sold {
  ticketNo: string
  orderNo: string
  amountCent: Cents
  offline: boolean
}

/** Sells tickets to one customer at a time, online or offline. The result is shown until the next sale starts. */
export function useSale(station: Station) {
  const auth = useAuthStore()
  const { userId } = auth
  /** The unfinished online order. It is stored, so that it can be continued after a reload. */
  const unfinishedLine = ref(loadUnfinishedSale(userId))
  const form = reactive<SaleForm>(unfinishedLine.value ? formOf(unfinishedLine.value) : blankHolder())
  const lastSale = shallowRef<Sold>()
  const problem = ref(
    unfinishedLine.value
      ? `上一笔「${unfinishedLine.value.name}」${unfinishedLine.value.qty} 张尚未完成，请重试确认`
      : '',
  )

  /** The types on sale, and that of the unfinished order, which may no longer be on sale. */
  const types = computed<readonly SoldType[]>(() => {
    const line = unfinishedLine.value
    if (!line || station.types.some((one) => one.ticketTypeId === line.ticketTypeId)) return station.types
    const lineType = { ...line, priceYuan: yuanOf(line.priceCent), sellable: false, needRealname: false }
    return [...station.types, lineType]
  })
  const type = computed(() => types.value.find((one) => one.ticketTypeId === form.ticketTypeId))
  /** The unfinished order, if the form still has its content: the next click on "出票" then repeats it. */
  const repeatedLine = computed(() => {
    if (!unfinishedLine.value || !type.value) return undefined
    return isSameOrder(unfinishedLine.value, lineOf(requestOf(form, type.value)))
      ? unfinishedLine.value
      : undefined
  })
  // An order that exists already keeps its price.
  const dueCent = computed(() => ((repeatedLine.value ?? type.value)?.priceCent ?? 0) * form.qty)
  const isUnknown = computed(() => !!repeatedLine.value?.unknown)
  const left = computed(() => type.value && quotaLeft(station.quotas, type.value.ticketTypeId))

  watch(
    () => station.types,
    // A type that is no longer on sale stays selected, so that the seller notices.
    (types) => {
      form.ticketTypeId ??= types[0]?.ticketTypeId
    },
    { immediate: true },
  )
  watch(type, (current, previous) => {
    // An order that exists already keeps its price.
    if (repeatedLine.value || !current || current.ticketTypeId !== previous?.ticketTypeId) return
    if (current.priceCent !== previous.priceCent)
      problem.value = priceChangeText(previous.priceCent * form.qty, current.priceCent * form.qty)
  })

  /** Stores the unfinished order, or removes it if there is none any more. */
  function saveUnfinished(line?: SaleLine): void {
    unfinishedLine.value = line
    try {
      saveUnfinishedSale(userId, line)
    } catch {
      // The sale continues when the storage is full. Only after a reload the order would be lost.
    }
  }

  /** Removes the unfinished order. If it may be paid, the seller has to confirm first. Returns false if they don't. */
  async function giveUpUnfinished(action: Parameters<typeof confirmGiveUp>[1]): Promise<boolean> {
    if (unfinishedLine.value && !(await confirmGiveUp([unfinishedLine.value], action))) return false
    if (unfinishedLine.value) saveUnfinished()
    return true
  }

  async function sellOnline(request: SaleRequest): Promise<Sold | undefined> {
    const newLine = lineOf(request)
    if (!unfinishedLine.value || !isSameOrder(unfinishedLine.value, newLine)) {
      if (!(await giveUpUnfinished('接待下一位游客'))) return undefined
      unfinishedLine.value = newLine
    }
    const line = unfinishedLine.value
    // Stored before it is sent, because the page may be closed before the response arrives.
    line.unknown = true
    saveUnfinished(line)
    const outcome = await sellLine(line, { payMethod: 'cash', withKey: withLineKey })
    // The session has expired, so the outcome says nothing about an earlier attempt. The order stays unknown.
    if (!auth.isLogin) return undefined
    line.unknown = outcome.status === 'unknown'
    if (outcome.status === 'repriced') station.updatePrice(line.ticketTypeId, line.priceCent)
    // Without an order after a refusal, the next attempt is a new order.
    const isFinished = outcome.status === 'sold' || (outcome.status === 'refused' && !line.order)
    saveUnfinished(isFinished ? undefined : line)
    if (outcome.status !== 'sold') {
      problem.value = outcome.error
      return undefined
    }
    const { orderNo, qrcode, amountCent } = outcome.result
    recordOnlineSale(request, station, orderNo)
    return { ticketNo: qrcode ? `TK${orderNo}` : '', orderNo, amountCent, offline: false }
  }

  async function sellWithoutNetwork(request: SaleRequest): Promise<Sold | undefined> {
    if (!(await giveUpUnfinished('离线出票'))) return undefined
    // Checked again: without the unfinished order, its type may no longer be on sale.
    problem.value = saleFault(form, type.value) ?? ''
    if (problem.value) return undefined
    const done = sellOffline(request, station)
    station.refresh()
    if ('refusal' in done) {
      problem.value = done.refusal
      return undefined
    }
    return { ...done, orderNo: '', amountCent: request.type.priceCent * request.qty, offline: true }
  }

  /**
   * Empties the form for the next customer. Fields that were changed during the sale stay: the seller has typed them
   * for the next customer already.
   */
  function clearForm(soldForm: SaleForm): void {
    const isUnchanged = (field: string) => form[field as keyof SaleForm] === soldForm[field as keyof SaleForm]
    const blank = Object.entries(blankHolder()).filter(([field]) => isUnchanged(field))
    Object.assign(form, Object.fromEntries(blank))
  }

  async function sell(): Promise<void> {
    // An unfinished order is repeated unchanged, even if its type needs names by now.
    problem.value = repeatedLine.value ? '' : (saleFault(form, type.value) ?? '')
    // The result of the last sale stays visible: the next sale has not started yet.
    if (problem.value) return
    lastSale.value = undefined
    const submitted = { ...form }
    const request = requestOf(submitted, type.value!)
    lastSale.value = await (navigator.onLine ? sellOnline(request) : sellWithoutNetwork(request))
    if (lastSale.value) clearForm(submitted)
  }

  return { form, types, type, dueCent, isUnknown, left, lastSale, problem, sell, giveUpUnfinished }
}
