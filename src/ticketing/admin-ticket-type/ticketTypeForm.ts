/*
 * Converts ticket types between the stored record and the values that a dialog can edit. An
 * existing type enters through formOf, a new one starts from newForm, and both leave through
 * writeOf as a complete request body. The record keeps lists as JSON text and the price in cents,
 * so each direction has to mirror the other. Unreadable lists become empty ones instead of raising
 * an error.
 */
import { centsOf, type Yuan } from '@/core/lib/money'
import type {
  CardKind,
  ModeOverride,
  StockMode,
  TicketCategory,
  TicketType,
  TicketTypeWrite,
  ValidityBase,
  ValidityType,
} from '@/core/records/tickets'

/** Form values of a ticket type. The price is in yuan, lists are arrays, and no value is null. */
export interface TicketTypeForm {
  name: string
  category: TicketCategory
  scenicId?: number
  spots: number[]
  gates: number[]
  priceYuan?: Yuan
  validityType: ValidityType
  validityDays: number
  validityBase: ValidityBase
  /**
   * Empty text stands for no override, which the record stores as null.
   */
  modeOverride: ModeOverride | ''
  cardKind: CardKind
  maxMembers: number
  stockMode: StockMode
  sortNo: number
  status: number
  /**
   * Empty means that the type is not limited to certain channels. It is written as null, not as an
   * empty list.
   */
  channels: string[]
  needRealname: number
  needFace: number
}

export const newForm = (scenicId?: number): TicketTypeForm => ({
  name: '',
  category: 'adult',
  scenicId,
  spots: [],
  gates: [],
  priceYuan: 0,
  validityType: 'SINGLE',
  validityDays: 1,
  validityBase: 'SELL',
  modeOverride: '',
  cardKind: 'YEAR',
  maxMembers: 1,
  stockMode: 'SLOT',
  sortNo: 100,
  status: 1,
  channels: [],
  needRealname: 1,
  needFace: 0,
})

/**
 * The fallbacks are for gaps in stored records and differ from the defaults of newForm: a missing
 * sort number becomes 0 here, while a new type starts with 100.
 */
export const formOf = (type: TicketType): TicketTypeForm => ({
  name: type.name,
  category: type.category,
  scenicId: type.scenicId,
  spots: readIds(type.spotIds),
  gates: readIds(type.gateIds),
  priceYuan: (type.priceCent ?? 0) / 100,
  validityType: type.validityType,
  validityDays: type.validityDays ?? 1,
  // Old types have no base. Their validity counts from the visit.
  validityBase: type.validityBase ?? 'BOOK',
  modeOverride: type.modeOverride ?? '',
  cardKind: type.cardKind ?? 'YEAR',
  maxMembers: type.maxMembers ?? 1,
  stockMode: type.stockMode,
  sortNo: type.sortNo ?? 0,
  status: type.status,
  channels: type.channelLimit ?? readChannelLimit(type.channelLimitJson),
  needRealname: type.needRealname ? 1 : 0,
  needFace: type.needFace ? 1 : 0,
})

/** Converts the validated form into the request body. */
export function writeOf(form: TicketTypeForm): TicketTypeWrite {
  // Card fields are sent for cards only. For other categories the kind becomes null and the
  // members 1, even if the form still holds values from an earlier choice.
  const isCard = form.category === 'card'
  return {
    name: form.name.trim(),
    category: form.category,
    scenicId: form.scenicId!,
    spotIds: JSON.stringify(form.spots),
    gateIds: JSON.stringify(form.gates),
    priceCent: centsOf(form.priceYuan),
    validityType: form.validityType,
    validityDays: form.validityType === 'DAYS' ? form.validityDays : null,
    validityBase: form.validityBase || 'SELL',
    modeOverride: form.modeOverride || null,
    stockMode: form.stockMode,
    sortNo: form.sortNo,
    status: form.status,
    needRealname: form.needRealname,
    needFace: form.needFace,
    cardKind: isCard ? form.cardKind : null,
    maxMembers: isCard ? form.maxMembers : 1,
    channelLimitJson: form.channels.length ? JSON.stringify(form.channels) : null,
  }
}

function readJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    // JSON text can never yield undefined, so this result clearly marks unreadable text, while
    // null remains a valid value.
    return undefined
  }
}

function readIds(text: string | null | undefined): number[] {
  // Missing text becomes empty text, which is not valid JSON and so ends as an empty list.
  const ids = readJson(text ?? '')
  return Array.isArray(ids) ? ids : []
}

/** Reads the channel codes of a saved limit: a JSON list, or comma-separated text in old records. */
export function readChannelLimit(text: string | null | undefined): string[] {
  if (!text) return []
  const value = readJson(text)
  // Valid JSON that is not a list, such as {}, counts as no limit and must not reach the text
  // parsing below.
  if (value !== undefined) return Array.isArray(value) ? value : []
  // For example, [window, ota_ctrip] is not valid JSON. It is split into “[window” and
  // “ota_ctrip]”, and then the brackets are removed. Empty pieces are dropped.
  return text
    .split(/[,，、\s]+/)
    .map((code) => code.replace(/["'[\]\s]/g, ''))
    .filter(Boolean)
}
