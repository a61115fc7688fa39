import {
  annualPasses,
  applyDueSteps,
  enterWithPass,
  entriesLeft,
  familyOf,
  whyPassRefused,
  type AnnualPass,
  type PassMember,
} from '../annualPasses/passBook'
import { maskName } from '../core/visitors'
import type { Scope } from '../core/world'
import { admitted, DEBOUNCE_MS, refused, type CodeReader } from './checkResult'

/** Admits visitors by annual pass, or by the ID card of a person on a pass. */
export const readPass: CodeReader = ({ scope }, { cardNo, qrcode, ticketNo, idNo, gateId = 1 }) => {
  applyDueSteps(scope)
  const normalise = (code = '') => code.trim().toUpperCase()
  const code = normalise(cardNo ?? qrcode ?? ticketNo)
  const certNo = normalise(idNo)
  const pass = annualPasses(scope).find(code) ?? passOfPerson(scope, code || certNo)
  if (!pass) return undefined

  const onPass = (number: string) => familyOf(pass).find((member) => member.certNo === number)
  const member = onPass(certNo) ?? onPass(code) ?? familyOf(pass)[0]!
  const facts = { ticketTypeDesc: pass.product.productName, holderName: maskName(member.name) }
  // Skipped for a second scan within seconds, because the first one may have used the last entry.
  if (!justEntered(scope, pass, member)) {
    const reason = certNo && !onPass(certNo) ? '该证件不在这张年卡上' : whyPassRefused(scope, pass)
    if (reason) return refused(reason, facts)
    enterWithPass(scope, pass, { memberId: member.id, gateId })
  }
  return admitted({
    ...facts,
    msg: `第 ${pass.entries.length} 次入园，有效期至 ${pass.validEnd}`,
    qty: 1,
    remain: entriesLeft(pass),
    voiceText: '年卡，请通行',
  })
}

/** The pass of a person. Among several passes, a valid one is preferred. */
function passOfPerson(scope: Scope, certNo: string): AnnualPass | undefined {
  const theirs = annualPasses(scope).where((pass) => familyOf(pass).some((one) => one.certNo === certNo))
  return theirs.find((pass) => !whyPassRefused(scope, pass)) ?? theirs.at(-1)
}

const justEntered = (scope: Scope, { entries }: AnnualPass, { id }: PassMember): boolean =>
  entries.some(({ memberId, time }) => memberId === id && scope.now() - time < DEBOUNCE_MS)
