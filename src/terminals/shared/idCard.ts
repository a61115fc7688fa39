import { deviceApi } from '@/core/api/devices'
import { orderApi } from '@/core/api/orders'
import type { IdCardInfo } from '@/core/records/devices'
import type { OrderCert } from '@/core/records/orders'
import { message } from '@/core/ui/message'
import { failureMessage } from '@/core/use/failure'
import { feedback } from '@/core/use/feedback'
import { useCartStore } from './cart'

/** The limit that all terminals display. The service checks the actual limit, which depends on the day. */
export const TICKETS_PER_ID = 3

/** Identifies a ticket holder: `key` of the cart line, and the index in that line's `certs`. */
export interface HolderPosition {
  key: string
  holder: number
}

/** Returns false when the card's owner has left. The next customer must not see the card's data. */
type IsPresent = () => boolean

const always = () => true

/** Loads the ID card whose number the reader sent. Returns undefined after an error, or when the owner has left. */
export async function readIdCard(
  idNo: string,
  isPresent: IsPresent = always,
): Promise<IdCardInfo | undefined> {
  try {
    const card = await deviceApi.readIdCard({ idNo })
    return isPresent() ? card : undefined
  } catch (error) {
    if (isPresent()) feedback.showMessage(failureMessage(error, '身份证读取失败'), 'error')
    return undefined
  }
}

export const cardReadText = ({ name, gender, age }: IdCardInfo): string =>
  `已读取 ${name}（${gender}·${age}岁）`

const LOADING_NAME = '读取中…'

/** Whether an ID card was read for this holder, and its name is still being loaded. */
export const isLoadingName = ({ name }: OrderCert): boolean => name === LOADING_NAME

const loadingHolders = () => useCartStore().lines.flatMap(({ certs }) => certs.filter(isLoadingName))

/** Warns the user if the name of an ID card is still being loaded, and returns whether it is. */
export function warnIfLoadingName(): boolean {
  const isLoading = loadingHolders().length > 0
  if (isLoading) message.warning('正在读取身份证，请稍候')
  return isLoading
}

/**
 * Fills in a holder from an ID card that was read without a dialog. The number is there at once, so that the user can
 * go on with the next field or card. The name follows, and moves no focus. After an error, all is as before. Only a
 * holder who was to be replaced doesn't return: the next Enter would sell to that person.
 */
export async function fillInIdCard(cert: OrderCert, idNo: string, isReplacement = false): Promise<void> {
  const isReadTwice = loadingHolders().some((holder) => holder.idNo === idNo)
  if (isReadTwice && !isReplacement) return
  const previous = isReplacement ? { name: '', idNo: '' } : { name: cert.name, idNo: cert.idNo }
  Object.assign(cert, { name: LOADING_NAME, idNo, certType: 'idcard' })
  const isPresent = () => useCartStore().lines.some(({ certs }) => certs.includes(cert))
  /** Returns false after another card was read for this holder. */
  const isWanted = () => isPresent() && cert.idNo === idNo
  const card = await readIdCard(idNo, isWanted)
  if (!isWanted()) return
  Object.assign(cert, card ? { name: card.name, idNo: card.idNo } : previous)
  if (card) void showAllowance(card, isPresent)
}

interface ReadOptions {
  isPresent?: IsPresent
  /** Returns false after the reader dialog was closed: the card is then ignored. Default: `isPresent`. */
  isWanted?: () => boolean
}

/** Fills in a holder from the ID card whose number the reader sent. Returns false when the card was not read. */
export async function readIdCardInto(
  { key, holder }: HolderPosition,
  idNo: string,
  { isPresent = always, isWanted = isPresent }: ReadOptions,
): Promise<boolean> {
  const card = await readIdCard(idNo, isWanted)
  if (!card) return false
  useCartStore().updateCert(key, holder, { name: card.name, idNo: card.idNo, certType: 'idcard' })
  // Not awaited, so that the next card can be read at once.
  void showAllowance(card, isPresent)
  return true
}

/** Shows a message with the card's data and how many more tickets its owner can buy today. */
async function showAllowance(card: IdCardInfo, isPresent: IsPresent): Promise<void> {
  const hold = await orderApi.idHold(card.idNo).catch(() => undefined)
  if (!isPresent()) return
  message.closeAll('success') // Closes the message about the previous card.
  message.success(`${cardReadText(card)}，本证还可购 ${hold?.remain ?? '—'} 张`)
  if (hold && hold.remain <= 0) message.warning(`该证件已购满 ${hold.limit} 张，超出单证件购票上限`)
}
