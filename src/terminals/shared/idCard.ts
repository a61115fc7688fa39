import { deviceApi } from '@/core/api/devices'
import { orderApi } from '@/core/api/orders'
import type { IdCardInfo } from '@/core/records/devices'
import { message } from '@/core/ui/message'
import { failureSentence } from '@/core/use/failure'
import { voice } from '@/core/use/voice'
import { useCartStore } from './cart'

/** What every terminal says of an ID card; the service decides by the day's own limit. */
export const TICKETS_PER_ID = 3

/** The ticket that a holder is for: its line in the cart, and its place there from 0. */
export interface HolderPlace {
  key: string
  holder: number
}

/** Whether the customer whose card it is still stands there; nobody else may learn what it says. */
type IsPresent = () => boolean

const always = () => true

/** Looks up the ID card whose number the reader sent. */
export async function readIdCard(
  idNo: string,
  isPresent: IsPresent = always,
): Promise<IdCardInfo | undefined> {
  try {
    const card = await deviceApi.readIdCard({ idNo })
    return isPresent() ? card : undefined
  } catch (error) {
    if (isPresent()) voice.tell(failureSentence(error, '身份证读取失败'), 'error')
    return undefined
  }
}

export const cardRead = ({ name, gender, age }: IdCardInfo): string => `已读取 ${name}（${gender}·${age}岁）`

interface Reading {
  isPresent?: IsPresent
  /** Whether nobody has gone on without the card meanwhile. */
  isWanted?: () => boolean
  /** What somebody is just typing in place of the card's name. */
  typedName?: () => string | undefined
}

/** Fills a holder from the ID card whose number the reader sent. */
export async function readIdCardInto(
  { key, holder }: HolderPlace,
  idNo: string,
  { isPresent = always, isWanted = isPresent, typedName }: Reading,
): Promise<boolean> {
  const card = await readIdCard(idNo, isWanted)
  if (!card) return false
  const name = typedName?.() || card.name
  useCartStore().updateCert(key, holder, { name, idNo: card.idNo, certType: 'idcard' })
  // The next card need not wait for this.
  void tellAllowance(card, isPresent)
  return true
}

async function tellAllowance(card: IdCardInfo, isPresent: IsPresent): Promise<void> {
  const hold = await orderApi.idHold(card.idNo).catch(() => undefined)
  if (!isPresent()) return
  message.closeAll('success') // What was said of the card before it.
  message.success(`${cardRead(card)}，本证还可购 ${hold?.remain ?? '—'} 张`)
  if (hold && hold.remain <= 0) message.warning(`该证件已购满 ${hold.limit} 张，超出单证件购票上限`)
}
