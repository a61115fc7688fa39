/*
 * Serves ticket types to buyers and to the staff who maintain them, and stores which channels an
 * area may sell in. Writes are checked by the field table `ticketType`, while reads go through
 * `ticketTypeView` for maintenance and `onSale` for selling. Lists such as the channel limit are
 * stored as JSON text and parsed when they are read.
 */
import { yuanOf } from '../../src/core/lib/money'
import {
  CARD_KINDS,
  STOCK_MODES,
  TICKET_CATEGORIES,
  VALIDITY_BASES,
  VALIDITY_TYPES,
  type TicketType,
  type TicketTypeWrite,
} from '../../src/core/records/tickets'
import { COUNTER_ROLES } from '../accounts/roles'
import { agencyOf, canBook } from '../agencies/agencyBook'
import { allow, guests, type Area } from '../core/access'
import type { Call } from '../core/call'
import {
  cents,
  flag,
  id,
  idIn,
  jsonList,
  arrayOf,
  oneOf,
  optional,
  withMessage,
  text,
  integer,
  type Fields,
} from '../core/input'
import { addTo, changeIn, pageOf, removeFrom } from '../core/lists'
import { isSoldOn, needsHolders } from '../orders/ticketSales'
import { scenicAreas } from '../scenic/scenicAreas'
import { leftOf } from '../stock/quotas'
import { authorisedChannels, channelName, channelOptionsFor, SALE_CHANNELS } from './channels'
import { categoryDesc, channelsOf, ticketTypes, validityDesc, type TypeRecord } from './ticketTypes'

/**
 * Keeps the stored fields and adds readable ones: 6800 cents become 68 yuan. A missing channel
 * limit gives an empty list and sets `channelUnlimited`.
 */
const ticketTypeView = (type: TypeRecord): TicketType => ({
  ...type,
  priceYuan: type.priceCent / 100,
  isCard: type.category === 'card',
  cardKindDesc: type.cardKind ? CARD_KINDS[type.cardKind] : undefined,
  channelLimit: channelsOf(type),
  channelLimitNames: channelsOf(type).map(channelName),
  channelUnlimited: !type.channelLimitJson,
})

/**
 * Used for both creating and changing a type. Optional fields become null when they are left out;
 * for the channel limit, null means that the type is sold in all channels of its area.
 */
const ticketType: Fields<TicketTypeWrite> = {
  name: withMessage('请输入票型名称', text(60)),
  category: oneOf(TICKET_CATEGORIES),
  scenicId: idIn(scenicAreas),
  spotIds: jsonList(id),
  gateIds: jsonList(id),
  priceCent: withMessage('售价不正确', cents),
  validityType: oneOf(VALIDITY_TYPES),
  validityDays: optional(integer(1, 3650), null),
  validityBase: oneOf(VALIDITY_BASES),
  modeOverride: optional(oneOf(['REALNAME', 'COMMON'] as const), null),
  stockMode: oneOf(STOCK_MODES),
  sortNo: integer(),
  status: flag,
  needRealname: flag,
  needFace: flag,
  cardKind: optional(oneOf(CARD_KINDS), null),
  maxMembers: integer(1, 99),
  channelLimitJson: optional(jsonList(oneOf(SALE_CHANNELS)), null),
}

/**
 * The ticket types on sale for an area, a date and a slot. Without date and channel these are all active types, which
 * quotas and agency prices need. Agencies get only types for which they have a price.
 */
function onSale(call: Call) {
  const { scope, query, caller } = call
  // Guests have no caller, and `agencyOf` runs only for agencies. For everyone else `agency` is
  // false.
  const agency = caller?.roleCode === 'AGENCY' && agencyOf(call)
  // `||` also replaces an empty parameter, which `??` would keep.
  const date = query.date || scope.day()
  const channel = query.channel || 'window'
  const isWanted = (type: TypeRecord) => {
    // For agencies the price decides alone, so the channel has no effect and the date only matters
    // for the stock below.
    if (agency) return canBook(scope, agency, type)
    // A date without a channel is checked against "window", and a channel without a date shows the
    // stock of today.
    return query.date || query.channel ? isSoldOn(scope, type, channel) : type.status === 1
  }
  return ticketTypes(scope)
    .where((type) => isWanted(type) && (!query.scenicId || String(type.scenicId) === query.scenicId))
    .sort((a, b) => a.sortNo - b.sortNo)
    .map((type) => {
      const stockLeft = leftOf(scope, type, date, query.slot)
      // Types that are sold out stay in the list with `sellable` false. Days are compared as text,
      // which works because year, month and day have fixed widths: "2027-01-01" sorts before
      // "2027-01-02". `needRealname` is worked out for the chosen date and may differ from the
      // flag stored with the type.
      return {
        ticketTypeId: type.ticketTypeId,
        name: type.name,
        category: type.category,
        categoryDesc: categoryDesc(type),
        isCard: type.category === 'card',
        cardKind: type.cardKind,
        cardKindDesc: type.cardKind ? CARD_KINDS[type.cardKind] : undefined,
        maxMembers: type.maxMembers,
        priceCent: type.priceCent,
        priceYuan: yuanOf(type.priceCent),
        stockLeft,
        sellable: stockLeft > 0 && date >= scope.day(),
        needRealname: needsHolders(scope, type, date) ? 1 : 0,
        validityTypeDesc: validityDesc(type),
      }
    })
}

function authorise({ scope, read }: Call): void {
  const { scenicId, channels, status } = read({
    scenicId: idIn(scenicAreas),
    channels: withMessage('渠道不存在', arrayOf(oneOf(SALE_CHANNELS))),
    status: flag,
  })
  // This is the stored set itself, so adding and deleting codes is already the save. For an area
  // without an entry, it is first filled with the park's own channels.
  const authorised = authorisedChannels(scope, scenicId)
  // Only the codes sent are switched on or off; the other channels of the area keep their state.
  for (const code of channels) {
    if (status) authorised.add(code)
    else authorised.delete(code)
  }
}

export const ticketArea: Area = {
  'GET /api/v1/ticket-type/list': guests(onSale),
  ...allow([...COUNTER_ROLES, 'menu:ticket:type', 'menu:card:list'], {
    'GET /api/v1/ticket-type/page': pageOf(ticketTypes, {
      search: ['name'],
      filterBy: ['status'],
      // Groups the types by area; `sortNo` decides only when the areas are equal and the first
      // difference is 0.
      order: (a, b) => a.scenicId - b.scenicId || a.sortNo - b.sortNo,
      view: ticketTypeView,
    }),
  }),
  ...allow('ticket:type:edit', {
    'POST /api/v1/ticket-type': addTo(ticketTypes, ticketType),
    'PUT /api/v1/ticket-type/{id}': changeIn(ticketTypes, ticketType),
    'PUT /api/v1/ticket-type/{id}/status': changeIn(ticketTypes, { status: flag }),
    'DELETE /api/v1/ticket-type/{id}': removeFrom(ticketTypes),
  }),
  'GET /api/v1/channel/select-options': allow(['menu:ticket:type', 'menu:ticket'], ({ scope, query }) =>
    channelOptionsFor(scope, Number(query.scenicId)),
  ),
  'POST /api/v1/channel/auth/save': allow('ticket:channel:auth', authorise),
}
