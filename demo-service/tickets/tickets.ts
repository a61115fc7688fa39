import {
  CARD_KINDS,
  TICKET_CATEGORIES,
  VALIDITY_TYPES,
  type ChannelOption,
  type TicketType,
  type TicketTypeWrite,
} from '../../src/core/records/tickets'
import type { Area } from '../core/call'
import { pageOf } from '../core/kept'
import { refuse } from '../core/refusal'
import { records, remembered, type Scope } from '../core/world'

/** One code table for ticket types, releases and orders. Outside platforms begin with "ota_". */
export const SALE_CHANNELS: Record<string, string> = {
  window: '窗口',
  self_kiosk: '自助售取票机',
  self: '游客电商平台',
  handheld: '手持机',
  dist: '旅行社分销',
  ota_meituan: '美途旅行',
  ota_ctrip: '行程通',
}

/** The outside platforms that are set up and enabled; the channel settings keep them. */
export const openOtaChannels = remembered(() => new Set(['ota_meituan', 'ota_ctrip']))

/** The channels authorised for each scenic area. */
export const authorisedChannels = remembered(
  (scope) =>
    new Map<number, Set<string>>(
      scope.seeded
        ? [
            [1, new Set(['window', 'self_kiosk', 'self', 'handheld', 'dist', 'ota_meituan'])],
            [2, new Set(['window', 'self', 'handheld'])],
          ]
        : [],
    ),
)

export type TypeRecord = TicketTypeWrite & { ticketTypeId: number }

const usual: Omit<TypeRecord, 'ticketTypeId' | 'name' | 'category' | 'priceCent' | 'sortNo'> = {
  scenicId: 1,
  spotIds: '[]',
  gateIds: '[]',
  validityType: 'SINGLE',
  validityDays: null,
  validityBase: 'BOOK',
  modeOverride: null,
  stockMode: 'SLOT',
  status: 1,
  needRealname: 0,
  needFace: 0,
  cardKind: null,
  maxMembers: 1,
  channelLimitJson: null,
}

export const ticketTypes = records<TypeRecord>(
  'ticketTypeId',
  () => [
    {
      ...usual,
      ticketTypeId: 1,
      name: '成人票',
      category: 'adult',
      priceCent: 12000,
      sortNo: 10,
      needRealname: 1,
    },
    {
      ...usual,
      ticketTypeId: 2,
      name: '儿童票',
      category: 'child',
      priceCent: 6000,
      sortNo: 20,
      needRealname: 1,
    },
    { ...usual, ticketTypeId: 3, name: '老人 / 学生优待票', category: 'prefer', priceCent: 6000, sortNo: 30 },
    {
      ...usual,
      ticketTypeId: 4,
      name: '团体票（10 人起）',
      category: 'group',
      priceCent: 8010,
      sortNo: 40,
      stockMode: 'DAILY',
      channelLimitJson: '["window","dist"]',
    },
    {
      ...usual,
      ticketTypeId: 5,
      name: '景区 + 栈道两日联票',
      category: 'link',
      priceCent: 16800,
      sortNo: 50,
      validityType: 'DAY2',
      stockMode: 'DAILY',
    },
    {
      ...usual,
      ticketTypeId: 6,
      name: '夜游潮音',
      category: 'activity',
      priceCent: 4500,
      sortNo: 60,
      stockMode: 'DAILY',
    },
    {
      ...usual,
      ticketTypeId: 7,
      name: '家庭年卡',
      category: 'card',
      priceCent: 39900,
      sortNo: 70,
      needRealname: 1,
      validityType: 'YEAR',
      validityBase: 'SELL',
      stockMode: 'UNLIMITED',
      cardKind: 'FAMILY',
      maxMembers: 4,
      channelLimitJson: '["window","self_kiosk"]',
    },
    {
      ...usual,
      ticketTypeId: 10,
      name: '个人年卡',
      category: 'card',
      priceCent: 19900,
      sortNo: 71,
      needRealname: 1,
      validityType: 'YEAR',
      validityBase: 'SELL',
      stockMode: 'UNLIMITED',
      cardKind: 'YEAR',
      channelLimitJson: '["window","self_kiosk"]',
    },
    {
      ...usual,
      ticketTypeId: 11,
      name: '学生季卡',
      category: 'card',
      priceCent: 6800,
      sortNo: 72,
      needRealname: 1,
      validityType: 'DAYS',
      validityDays: 90,
      validityBase: 'SELL',
      stockMode: 'UNLIMITED',
      cardKind: 'STUDENT',
      channelLimitJson: '["window"]',
    },
    {
      ...usual,
      ticketTypeId: 8,
      scenicId: 2,
      name: '栈道成人票',
      category: 'adult',
      priceCent: 5000,
      sortNo: 10,
    },
    {
      ...usual,
      ticketTypeId: 9,
      name: '早春观鸟票',
      category: 'activity',
      priceCent: 3000,
      sortNo: 80,
      status: 0,
    },
  ],
  '票型不存在或已删除',
)

export const channelName = (code: string): string => SALE_CHANNELS[code] ?? code
export const channelsOf = (type: TypeRecord): string[] => JSON.parse(type.channelLimitJson ?? '[]')

const forList = (type: TypeRecord): TicketType => ({
  ...type,
  priceYuan: type.priceCent / 100,
  isCard: type.category === 'card',
  cardKindDesc: type.cardKind ? CARD_KINDS[type.cardKind] : undefined,
  channelLimit: channelsOf(type),
  channelLimitNames: channelsOf(type).map(channelName),
  channelUnlimited: !type.channelLimitJson,
})

export const categoryDesc = (type: TypeRecord): string => TICKET_CATEGORIES[type.category]
export const validityDesc = (type: TypeRecord): string =>
  type.validityType === 'DAYS' ? `${type.validityDays} 日内有效` : VALIDITY_TYPES[type.validityType]

/** How many days a ticket is good for; it opens the gate once on each. */
export const usesOf = (type: TypeRecord): number =>
  ({ SINGLE: 1, DAY2: 2, DAY3: 3, DAYS: type.validityDays ?? 1, YEAR: 365 })[type.validityType]

function checked(body: TicketTypeWrite): TicketTypeWrite {
  if (!body.name?.trim()) refuse('请输入票型名称')
  if (!Number.isInteger(body.priceCent) || body.priceCent < 0) refuse('售价不正确')
  return body
}

function optionsFor(scope: Scope, scenicId: number): { own: ChannelOption[]; ota: ChannelOption[] } {
  const authorised = authorisedChannels(scope).get(scenicId)
  const options = Object.entries(SALE_CHANNELS).map(([channelCode, name]) => ({
    channelCode,
    channelName: name,
    authorized: authorised?.has(channelCode) ?? false,
  }))
  const isOta = ({ channelCode }: ChannelOption) => channelCode.startsWith('ota_')
  return {
    own: options.filter((option) => !isOta(option)),
    ota: options.filter((option) => isOta(option) && openOtaChannels(scope).has(option.channelCode)),
  }
}

export const ticketArea: Area = {
  'GET /api/v1/ticket-type/page': pageOf(ticketTypes, {
    search: ['name'],
    same: ['status'],
    order: (a, b) => a.scenicId - b.scenicId || a.sortNo - b.sortNo,
    view: forList,
  }),
  'GET /api/v1/ticket-type/{id}': ({ scope, params }) => forList(ticketTypes(scope).get(params.id)),
  'POST /api/v1/ticket-type': ({ scope, body }) =>
    void ticketTypes(scope).add(checked(body<TicketTypeWrite>())),
  'PUT /api/v1/ticket-type/{id}': ({ scope, params, body }) =>
    void ticketTypes(scope).change(params.id, checked(body<TicketTypeWrite>())),
  'PUT /api/v1/ticket-type/{id}/status': ({ scope, params, query }) =>
    void ticketTypes(scope).change(params.id, { status: Number(query.status) ? 1 : 0 }),
  'DELETE /api/v1/ticket-type/{id}': ({ scope, params }) => ticketTypes(scope).remove(params.id),

  'GET /api/v1/channel/select-options': ({ scope, query }) => optionsFor(scope, Number(query.scenicId)),
  'POST /api/v1/channel/auth/save': ({ scope, body }) => {
    const { scenicId, channels, status } = body<{ scenicId: number; channels: string[]; status: number }>()
    const authorised = authorisedChannels(scope).get(scenicId) ?? new Set()
    for (const code of channels) {
      if (!Object.hasOwn(SALE_CHANNELS, code)) refuse(`渠道「${code}」不存在`)
      if (status) authorised.add(code)
      else authorised.delete(code)
    }
    authorisedChannels(scope).set(scenicId, authorised)
  },
}
