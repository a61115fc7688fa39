import type { ContractDates, ContractTexts } from '../../src/core/records/contracts'

/*
 * Finds a contract's fields in its text by the words that stand before them. What isn't written this way
 * counts as missed, and somebody types it.
 */
const AFTER = (words: string) => new RegExp(`(?:${words})\\s*[:：]\\s*([^\\s,，;；。]+)`)
const DAY = (words: string) =>
  new RegExp(`(?:${words})[^\\d\\n]{0,12}(\\d{4})\\s*[年\\-/.]\\s*(\\d{1,2})\\s*[月\\-/.]\\s*(\\d{1,2})`)

const TEXTS: Partial<Record<keyof ContractTexts, RegExp>> = {
  contractNo: AFTER('合同编号|合同号'),
  projectName: AFTER('项目名称|合同名称'),
  partyA: AFTER('甲方|甲方单位|委托方'),
  partyAContact: AFTER('甲方负责人|甲方联系人'),
  partyAPhone: AFTER('甲方电话|甲方联系电话'),
  partyB: AFTER('乙方|乙方单位|受托方'),
  partyBContact: AFTER('乙方负责人|乙方联系人'),
  partyBPhone: AFTER('乙方电话|乙方联系电话'),
}
const DATES: Record<keyof ContractDates, RegExp> = {
  signDate: DAY('签订日期|签署日期|签订时间'),
  startDate: DAY('开始日期|项目开始|开工日期'),
  endDate: DAY('结束日期|项目结束|完工日期'),
  nodeFirstCheck: DAY('初验'),
  nodeHardware: DAY('硬件到货|到货'),
  nodeOnline: DAY('上线'),
  nodeFinalCheck: DAY('终验'),
}
const AMOUNT = /(?:合同金额|合同总价|总金额)[^\d\n]{0,12}([\d,]+(?:\.\d+)?)\s*(万)?元/

export function readContract(text: string) {
  const draft: Record<string, string | number> = {}
  for (const [name, words] of Object.entries(TEXTS)) {
    const found = words.exec(text)
    if (found) draft[name] = found[1]!
  }
  for (const [name, words] of Object.entries(DATES)) {
    const found = words.exec(text)
    if (found) draft[name] = [found[1], found[2]!.padStart(2, '0'), found[3]!.padStart(2, '0')].join('-')
  }
  const amount = AMOUNT.exec(text)
  if (amount) {
    const yuan = Number(amount[1]!.replaceAll(',', '')) * (amount[2] ? 10_000 : 1)
    draft.amountCent = Math.round(yuan * 100)
  }
  const missedFields = [...Object.keys(TEXTS), ...Object.keys(DATES), 'amountCent'].filter(
    (name) => !(name in draft),
  )
  return { draft, missedFields }
}
