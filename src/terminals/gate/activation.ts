/*
 * Activates a member card and describes the outcome as a `VerifyResult`, the form that ticket
 * checks use too. When no clear answer arrives, the card's record decides between success, failure
 * and an unknown result.
 */
import { cardApi } from '@/core/api/cards'
import { isRefusal, messageOf } from '@/core/http'
import type { CardActivateRequest } from '@/core/records/cards'
import type { VerifyResult } from '@/core/records/checks'

const RESULT_UNKNOWN: VerifyResult = {
  resultDesc: '结果未知',
  msg: '没有收到答复，卡可能已经激活，请稍后重新刷卡核对',
  lightColor: 'yellow',
}

/**
 * The fields shared by the activation reply and the card's record, so `successOf` accepts either.
 */
interface ActivatedCard {
  cardNo: string
  cardKindDesc: string
  memberName: string
  validStart?: string
  validEnd?: string
  voiceText?: string
}

const successOf = (card: ActivatedCard): VerifyResult => ({
  valid: true,
  resultDesc: '激活成功',
  msg: `${card.cardKindDesc}，有效期 ${card.validStart} 至 ${card.validEnd}`,
  ticketTypeDesc: `${card.cardKindDesc} ${card.cardNo}`,
  holderName: card.memberName,
  voiceText: card.voiceText || `激活成功，有效期至 ${card.validEnd}，请通行。`,
})

/** Activates a member card. If the response is lost, the card's record shows whether it is active now. */
export async function activateCard(request: CardActivateRequest): Promise<VerifyResult> {
  try {
    return successOf(await cardApi.activate(request))
  } catch (error) {
    const refusal = { resultDesc: '激活失败', msg: messageOf(error, '激活失败') }
    // A refusal is a definite answer, so the record is looked up only after other errors.
    if (isRefusal(error)) return refusal
    const card = await cardApi.detail(request.cardNo).catch(() => undefined)
    if (!card) return RESULT_UNKNOWN
    return card.activateStatus === 1 ? successOf(card) : refusal
  }
}
