/*
 * Group bookings of travel agencies. Confirming one creates a ticket order on the agency's credit. From then on,
 * the status and the price of the group follow from that order.
 */
import { formatMoney } from '../../src/core/lib/money'
import type {
  TeamBookingRecord,
  TeamBookingStatus,
  TeamBookingSubmitRequest,
  TeamMember,
} from '../../src/core/records/teamBookings'
import { agencies, canBook, priceFor, remainingCreditOf } from '../agencies/agencyBook'
import { agencySeeds, type Agency } from '../agencies/agencySeeds'
import type { Caller } from '../core/call'
import { createDice } from '../core/dice'
import { refuse } from '../core/refusal'
import { makeVisitor } from '../core/visitors'
import { records, type Scope } from '../core/world'
import { checkedTickets, orderBook, STATUS, type Order } from '../orders/orderBook'
import { checkSale, createOrder, payOrder, type SaleRequest } from '../orders/ticketSales'
import { refundOrder, refundableCent } from '../refunds/refundBook'
import { scenicAreas } from '../scenic/scenicAreas'
import { groupTicketSeed } from '../tickets/ticketTypeSeeds'
import { ticketTypes } from '../tickets/ticketTypes'

/**
 * Everything the agency typed stays as it was submitted. The ticket type is redeclared as
 * required, and the agency, the price and the outcome of the review are added.
 */
export interface TeamBooking extends Omit<TeamBookingSubmitRequest, 'ticketTypeId' | 'ticketTypeName'> {
  id: number
  agencyId: number
  agencyName: string
  ticketTypeId: number
  ticketTypeName: string
  /** The price for each person at the time of booking. Later changes don't affect it. */
  settlePriceCent: number
  /**
   * What is stored, not what is shown. DONE is left out because it is derived: statusOf works it
   * out from the tickets of the order, so read the status through that function.
   */
  status: Exclude<TeamBookingStatus, 'DONE'>
  /**
   * Present once an order exists. cancelTeam leaves it in place, so a number here doesn't mean
   * that the group is still expected.
   */
  orderNo?: string
  confirmRemark?: string
  rejectReason?: string
  smsContent?: string
}

/**
 * What submitTeam takes from the agency. The name of the ticket type isn't part of it, because
 * submitTeam copies it from the ticket type itself.
 */
export type TeamRequest = Omit<TeamBookingSubmitRequest, 'ticketTypeId' | 'ticketTypeName'> & {
  ticketTypeId: number
}

/** Read from the seeds, because the agency may be deleted before the groups are first loaded. */
const seededAgency = (id: number) => agencySeeds.find((agency) => agency.id === id)!

/** A booking for each seeded group order, and two that wait for confirmation. */
const seededTeams = (scope: Scope): Array<Partial<TeamBooking>> => [
  ...orderBook(scope)
    .orders.filter((order) => order.agencyId)
    .map((order): Omit<TeamBooking, 'id'> => ({
      agencyId: order.agencyId!,
      agencyName: seededAgency(order.agencyId!).name,
      bookingDate: order.bookDate,
      ticketTypeId: order.ticketTypeId,
      ticketTypeName: order.ticketTypeName,
      settlePriceCent: order.priceCent,
      leaderName: order.buyerName,
      leaderPhone: order.buyerPhone,
      leaderCertNo: order.buyerIdNo,
      passengers: order.tickets.slice(1).map(({ holderName, holderIdNo }) => ({
        name: holderName,
        certNo: holderIdNo,
      })),
      status: 'CONFIRMED',
      orderNo: order.orderNo,
      smsContent: smsFor(scope, order),
    })),
  waitingTeam(scope, 1, 3, 16),
  waitingTeam(scope, 2, 5, 22),
]

/**
 * The size includes the leader: 16 gives one leader and 15 passengers.
 */
function waitingTeam(scope: Scope, agencyId: number, inDays: number, size: number): Partial<TeamBooking> {
  const dice = createDice(size)
  const [leader, ...others] = Array.from({ length: size }, () => makeVisitor(dice))
  const { ticketTypeId, name: ticketTypeName } = groupTicketSeed
  return {
    agencyId,
    agencyName: seededAgency(agencyId).name,
    bookingDate: scope.day(inDays),
    ticketTypeId,
    ticketTypeName,
    settlePriceCent: priceFor(seededAgency(agencyId), ticketTypeId)!,
    leaderName: leader!.name,
    leaderPhone: leader!.phone,
    leaderCertNo: leader!.idNo,
    plateNo: '浙B·7K286',
    driverName: '方行远',
    driverPhone: '13700010066',
    passengers: others.map(({ name, idNo, phone }) => ({ name, certNo: idNo, phone })),
    status: 'PENDING',
  }
}

export const teamBookings = records<TeamBooking>('id', seededTeams, '团队预约不存在')

/**
 * The leader isn't in the passenger list, so 15 passengers make a group of 16.
 */
const sizeOf = ({ passengers }: Pick<TeamBooking, 'passengers'>): number => passengers.length + 1
const bookedCentOf = (team: TeamBooking): number => team.settlePriceCent * sizeOf(team)

/** The size and price of a group without refunded tickets. A cancelled group keeps its original size and price. */
export function sizeAndPriceOf(
  scope: Scope,
  team: TeamBooking,
): Pick<TeamBookingRecord, 'totalCount' | 'settleAmountCent'> {
  // A group that waits or was rejected has no order and falls through to the booked size and price
  // below.
  const order = team.orderNo ? orderBook(scope).find(team.orderNo) : undefined
  // Only a partial refund changes the numbers. With 16 people at 5000 cents, two refunded tickets
  // and 10000 cents paid back, the result is 14 people and 70000 cents.
  if (order?.status !== STATUS.partlyRefunded) {
    return { totalCount: sizeOf(team), settleAmountCent: bookedCentOf(team) }
  }
  return {
    totalCount: order.tickets.filter(({ refunded }) => !refunded).length,
    settleAmountCent: order.amountCent - order.refundedCent,
  }
}

/** The current status. It takes into account that the order was refunded or the group has entered. */
export function statusOf(scope: Scope, { status, orderNo }: TeamBooking): TeamBookingStatus {
  // The order counts only while the stored status is CONFIRMED. PENDING, REJECTED and CANCELLED
  // are returned as stored.
  const order = status === 'CONFIRMED' && orderNo ? orderBook(scope).find(orderNo) : undefined
  // Has to come before the test of the tickets: an order whose tickets are all refunded would pass
  // that one too and show as DONE.
  if (order?.status === STATUS.refunded) return 'CANCELLED'
  // Refunded tickets don't hold a group back: 14 used and 2 refunded make it DONE, while one
  // ticket that is neither keeps it CONFIRMED.
  return order && order.tickets.every((ticket) => ticket.refunded || ticket.usedCount) ? 'DONE' : status
}

/**
 * Builds the same sale for the check on submission and for the order on confirmation. It needs no
 * id, so a group can be checked before it is stored. The leader comes first in the list, just as
 * seededTeams takes the first ticket of an order for the leader's. The quantity must equal the
 * number of certificates, which sizeOf ensures.
 */
const saleOf = (team: Omit<TeamBooking, 'id'>): SaleRequest & { bookDate: string } => {
  const leader: TeamMember = { name: team.leaderName, certNo: team.leaderCertNo, phone: team.leaderPhone }
  return {
    ticketTypeId: team.ticketTypeId,
    qty: sizeOf(team),
    channel: 'dist',
    bookDate: team.bookingDate,
    certs: [leader, ...team.passengers].map(({ name, certNo, phone }) => ({
      name,
      idNo: certNo,
      phone: phone ?? '',
      certType: 'idcard',
    })),
    agency: { agencyId: team.agencyId, priceCent: team.settlePriceCent },
  }
}

/**
 * A group may use up the credit exactly: with 80000 cents left, 80000 pass and 80001 are refused.
 */
function requireCredit(scope: Scope, agency: Agency, neededCent: number): void {
  const leftCent = remainingCreditOf(scope, agency)
  if (neededCent <= leftCent) return
  refuse(`${agency.name}剩余授信 ${formatMoney(leftCent)}，不足以结算本团 ${formatMoney(neededCent)}`)
}

/** Stores a group for review. Refuses it if it couldn't be confirmed now. */
export function submitTeam(scope: Scope, agency: Agency, request: TeamRequest): TeamBooking {
  const type = ticketTypes(scope).get(request.ticketTypeId)
  const settlePriceCent = priceFor(agency, type.ticketTypeId)
  // Compares with undefined, so that an agreed price of 0 wouldn't count as a missing one.
  if (settlePriceCent === undefined || !canBook(scope, agency, type)) {
    return refuse(`「${type.name}」未授权给贵社，请联系景区`)
  }
  // Both dates are text with the year first, so they compare in order of time. Today is still
  // allowed.
  if (request.bookingDate < scope.day()) refuse('入园日期已过')
  // The leader's number is included, so that a leader who is also listed as a passenger is found.
  const numbers = [request.leaderCertNo, ...request.passengers.map(({ certNo }) => certNo)]
  // indexOf gives the first position of a number, so a repeated one differs from its own index. In
  // A, B, A the last A is at 2 but is found at 0.
  const duplicate = numbers.find((certNo, index) => numbers.indexOf(certNo) !== index)
  if (duplicate) refuse(`证件尾号 ${duplicate.slice(-4)} 重复，请核对名单`)
  // Fixes the price and copies the names, so the group keeps them later. These fields follow the
  // spread and therefore win over fields of the same name in the request.
  const team = {
    ...request,
    agencyId: agency.id,
    agencyName: agency.name,
    ticketTypeName: type.name,
    settlePriceCent,
    status: 'PENDING' as const,
  }
  // Both checks run before the group is added, so a refused one leaves no record.
  checkSale(scope, saleOf(team), null)
  requireCredit(scope, agency, settlePriceCent * sizeOf(team))
  return teamBookings(scope).add(team)
}

/** Creates the order on the agency's credit and notifies the leader by SMS. */
export function confirmTeam(scope: Scope, team: TeamBooking, remark: string, caller: Caller): void {
  // Looked up again, because the agency may have been disabled since the group was submitted.
  const agency = agencies(scope).get(team.agencyId)
  if (agency.status !== 1) refuse('旅行社已停用，不能确认它的预约')
  // The remaining credit can have changed since submission. The check comes before createOrder, so
  // that a lack of credit leaves no order behind.
  requireCredit(scope, agency, bookedCentOf(team))
  const order = createOrder(scope, saleOf(team), caller)
  payOrder(scope, order.orderNo, 'credit')
  const smsContent = smsFor(scope, order, remark)
  // Only now does the group change. If creating or paying the order is refused, it stays PENDING
  // and no SMS goes out.
  Object.assign(team, { status: 'CONFIRMED', orderNo: order.orderNo, confirmRemark: remark, smsContent })
  scope.world.sendSms(`短信 → ${team.leaderPhone}：${smsContent}`)
}

/**
 * An empty remark makes the last entry an empty string, which the filter drops, so the text then
 * has two lines instead of three.
 */
const smsFor = (scope: Scope, order: Order, remark = '') =>
  [
    `【${scenicAreas(scope).find(order.scenicId)?.name}】团队预约已确认：${order.bookDate}，${order.ticketTypeName} ${order.tickets.length} 人，订单号 ${order.orderNo}。`,
    '领队到园刷身份证或出示入园码，整团一次性入园。',
    remark && `景区回复：${remark}`,
  ]
    .filter(Boolean)
    .join('\n')

/** Cancels a group and refunds its order, which releases tickets and credit. */
export function cancelTeam(scope: Scope, team: TeamBooking): void {
  const order = team.orderNo ? orderBook(scope).find(team.orderNo) : undefined
  if (order) {
    // A single member who has entered blocks the cancellation of the whole group.
    if (checkedTickets(order).length) refuse('团队已有成员入园，不能取消')
    refundOrder(scope, order, {
      amountCent: refundableCent(scope, order),
      type: 'FULL',
      reason: '团队预约取消',
      shiftNo: undefined,
    })
  }
  // Set after the refund, so a refused refund leaves the status as it was. A group without an
  // order needs no more than this line.
  team.status = 'CANCELLED'
}
