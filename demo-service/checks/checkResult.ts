import type { VerifyRequest, VerifyResult } from '../../src/core/records/checks'
import type { Call } from '../core/call'

/** A code that is scanned again within this time counts as one entry. */
export const DEBOUNCE_MS = 3000

export interface CheckRequest extends Omit<VerifyRequest, 'offline'> {
  gateId?: number
  /** Scanned by a turnstile at the park's entrance, not by staff inside. */
  atTurnstile?: boolean
}

export type CheckResult = VerifyResult &
  Required<Pick<VerifyResult, 'valid' | 'resultDesc' | 'msg' | 'lightColor' | 'voiceText'>>

/** Checks one kind of code, such as a member card. Returns undefined when the code is of another kind. */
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
