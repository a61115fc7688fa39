import type { VerifyRequest, VerifyResult } from '../../src/core/records/checks'
import type { Call } from '../core/call'

/** The same code read twice in a row is one visitor at one gate. */
export const DEBOUNCE_MS = 3000

export interface CheckRequest extends Omit<VerifyRequest, 'offline'> {
  gateId?: number
  /** Read by a turnstile of the park, not by somebody inside. */
  atTurnstile?: boolean
}

export type CheckResult = VerifyResult &
  Required<Pick<VerifyResult, 'valid' | 'resultDesc' | 'msg' | 'lightColor' | 'voiceText'>>

/** A kind of code that another area knows: a member card, a team, a shop order. */
export type CodeReader = (call: Call, request: CheckRequest) => CheckResult | undefined

export const refused = (msg: string, facts: Partial<CheckResult> = {}): CheckResult => ({
  valid: false,
  resultDesc: '禁止通行',
  msg,
  lightColor: 'red',
  voiceText: msg,
  ...facts,
})

export const repeated = (msg: string, facts: Partial<CheckResult>): CheckResult => ({
  ...refused(msg, facts),
  resultDesc: '重复核验',
  lightColor: 'yellow',
  voiceText: '该票已使用，请勿重复入园',
})

export const admitted = (
  facts: Partial<CheckResult> & Pick<CheckResult, 'msg' | 'voiceText'>,
): CheckResult => ({
  valid: true,
  resultDesc: '核验通过',
  lightColor: 'green',
  ...facts,
})
