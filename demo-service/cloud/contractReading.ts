/*
 * Runs one regular expression per field over the whole text and keeps the first match of each.
 * Matches go into a draft keyed by field name, and the names without a match are returned beside
 * it. The keys of the two pattern tables double as the draft's field names, so a new entry there
 * is searched for and reported as missed without further changes.
 */
import type { ContractDates, ContractTexts } from '../../src/core/records/contracts'

/*
 * Finds the fields of a contract by the labels in front of them, such as "合同编号：". Fields without such a
 * label are reported as missed, and the operator fills them in.
 */
const textAfter = (words: string) => new RegExp(`(?:${words})\\s*[:：]\\s*([^\\s,，;；。]+)`)
/**
 * Allows up to 12 characters between label and year, but no digit or line break, so a label can't
 * pick up a date from the next line.
 */
const dateAfter = (words: string) =>
  new RegExp(`(?:${words})[^\\d\\n]{0,12}(\\d{4})\\s*[年\\-/.]\\s*(\\d{1,2})\\s*[月\\-/.]\\s*(\\d{1,2})`)

const TEXTS: Partial<Record<keyof ContractTexts, RegExp>> = {
  contractNo: textAfter('合同编号|合同号'),
  projectName: textAfter('项目名称|合同名称'),
  partyA: textAfter('甲方|甲方单位|委托方'),
  partyAContact: textAfter('甲方负责人|甲方联系人'),
  partyAPhone: textAfter('甲方电话|甲方联系电话'),
  partyB: textAfter('乙方|乙方单位|受托方'),
  partyBContact: textAfter('乙方负责人|乙方联系人'),
  partyBPhone: textAfter('乙方电话|乙方联系电话'),
}
const DATES: Record<keyof ContractDates, RegExp> = {
  signDate: dateAfter('签订日期|签署日期|签订时间'),
  startDate: dateAfter('开始日期|项目开始|开工日期'),
  endDate: dateAfter('结束日期|项目结束|完工日期'),
  nodeFirstCheck: dateAfter('初验'),
  nodeHardware: dateAfter('硬件到货|到货'),
  nodeOnline: dateAfter('上线'),
  nodeFinalCheck: dateAfter('终验'),
}
const AMOUNT = /(?:合同金额|合同总价|总金额)[^\d\n]{0,12}([\d,]+(?:\.\d+)?)\s*(万)?元/

export function readContract(text: string) {
  const draft: Record<string, string | number> = {}
  for (const [name, words] of Object.entries(TEXTS)) {
    const match = words.exec(text)
    if (match) draft[name] = match[1]!
  }
  for (const [name, words] of Object.entries(DATES)) {
    const match = words.exec(text)
    // Pads month and day, so "2024年3月5日" becomes "2024-03-05".
    if (match) draft[name] = [match[1], match[2]!.padStart(2, '0'), match[3]!.padStart(2, '0')].join('-')
  }
  const amount = AMOUNT.exec(text)
  if (amount) {
    const yuan = Number(amount[1]!.replaceAll(',', '')) * (amount[2] ? 10_000 : 1)
    // Rounding is needed because 9.95 * 100 gives 994.9999999999999 in floating point, not 995.
    draft.amountCent = Math.round(yuan * 100)
  }
  const missedFields = [...Object.keys(TEXTS), ...Object.keys(DATES), 'amountCent'].filter(
    (name) => !(name in draft),
  )
  return { draft, missedFields }
}
