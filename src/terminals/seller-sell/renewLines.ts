import { ticketTypeApi } from '@/core/api/tickets'
import { formatMoney } from '@/core/lib/money'
import type { WindowCartLine } from '../shared/cart'

/**
 * The office changes prices and real-name days while tickets wait in the cart. Brings the lines up to
 * date and says, a sentence each, what the seller has to settle with the visitor before the sale.
 */
export async function renewLines(lines: WindowCartLine[]): Promise<string[]> {
  const renewDay = async (date: string): Promise<string[]> => {
    // Without an answer the order itself will tell what is wrong.
    const types = await ticketTypeApi.onSale({ date }).catch(() => null)
    return lines.flatMap((line) => {
      const type = types?.find((one) => one.ticketTypeId === line.ticketTypeId)
      return type && line.bookDate === date ? renewLine(line, type) : []
    })
  }
  const days = [...new Set(lines.map(({ bookDate }) => bookDate))]
  return (await Promise.all(days.map(renewDay))).flat()
}

type Changing = Pick<WindowCartLine, 'priceCent'> & { needRealname?: boolean | number }

function renewLine(line: WindowCartLine, { priceCent, needRealname = false }: Changing): string[] {
  const changes: string[] = []
  if (priceCent !== line.priceCent)
    changes.push(`「${line.name}」票价已由 ${formatMoney(line.priceCent)} 调整为 ${formatMoney(priceCent)}`)
  if (needRealname && !line.needRealname) changes.push(`「${line.name}」现在需要实名，请填写游客信息`)
  Object.assign(line, { priceCent, needRealname })
  return changes
}
