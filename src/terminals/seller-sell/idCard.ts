/*
 * Looks up the card for a number, writes name and number from the reply into the holder, then
 * reports how many tickets the card may still buy.
 */
import { deviceApi } from '@/core/api/devices'
import { orderApi } from '@/core/api/orders'
import type { IdCardInfo } from '@/core/records/devices'
import { message } from '@/core/ui/message'
import { attempt } from '@/core/use/actions'
import { useCartStore } from '../shared/cart'
import type { HolderPlace } from './checkout'

/** Fills a holder from the ID card whose number the reader sent. */
export async function readIdCardInto({ key, holder }: HolderPlace, idNo: string): Promise<boolean> {
  const read = await attempt(() => deviceApi.readIdCard({ idNo }), '身份证读取失败')
  if (!read) return false
  // Runs only after a successful reading, so a failed one leaves the holder as it was.
  useCartStore().updateCert(key, holder, { name: read.reply.name, idNo: read.reply.idNo, certType: 'idcard' })
  // The next card need not wait for this.
  void tellAllowance(read.reply)
  return true
}

async function tellAllowance({ name, idNo, gender, age }: IdCardInfo): Promise<void> {
  // A failed request gives undefined: the message then shows a dash, and no warning follows.
  const hold = await orderApi.idHold(idNo).catch(() => undefined)
  message.success(`已读取 ${name}（${gender}·${age}岁），本证还可购 ${hold?.remain ?? '—'} 张`)
  if (hold && hold.remain <= 0) message.warning(`该证件已购满 ${hold.limit} 张，超出单证件购票上限`)
}
