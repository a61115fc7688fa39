/*
 * Manages ticket types and the sales channels allowed to sell them. Ticket types are read in two
 * ways, as a list for selling and as pages for managing.
 */
import { apiPath, http } from '@/core/http'
import type { Id } from '@/core/records/common'
import type {
  ChannelOptions,
  TicketType,
  TicketTypeOnSale,
  TicketTypeQuery,
  TicketTypeWrite,
  TicketTypesOnSaleQuery,
} from '@/core/records/tickets'

export const ticketTypeApi = {
  onSale: (query: TicketTypesOnSaleQuery) => http.list<TicketTypeOnSale>('/api/v1/ticket-type/list', query),
  page: http.pageOf<TicketType, TicketTypeQuery>('/api/v1/ticket-type/page'),
  detail: (ticketTypeId: Id) => http.get<unknown>(apiPath`/api/v1/ticket-type/${ticketTypeId}`),
  create: (body: TicketTypeWrite) => http.post<void>('/api/v1/ticket-type', body),
  // The id in the path decides which ticket type changes; `create` takes the same body without an
  // id.
  update: (ticketTypeId: Id, body: TicketTypeWrite) =>
    http.put<void>(apiPath`/api/v1/ticket-type/${ticketTypeId}`, body),
  // The new status is a query parameter, so the body is explicitly undefined. The caller passes
  // the status it wants: the call doesn't work out the opposite one.
  toggleStatus: (ticketTypeId: Id, status: number) =>
    http.put<unknown>(apiPath`/api/v1/ticket-type/${ticketTypeId}/status`, undefined, { params: { status } }),
  remove: (ticketTypeId: Id) => http.del<unknown>(apiPath`/api/v1/ticket-type/${ticketTypeId}`),
}

export const channelApi = {
  catalog: () => http.get<unknown>('/api/v1/channel/catalog'),
  list: (query?: object) => http.get<unknown>('/api/v1/channel/auth/list', query),
  selectOptions: (query: { scenicId?: number }) =>
    http.get<ChannelOptions>('/api/v1/channel/select-options', query),
  save: (body: object) => http.post<unknown>('/api/v1/channel/auth/save', body),
  // Also sends the status as a query parameter, but by POST and with an empty object as the body.
  // `authId` is the id of an authorisation, not of a channel.
  setStatus: (authId: Id, status: number) =>
    http.post<unknown>(apiPath`/api/v1/channel/auth/${authId}/status`, {}, { params: { status } }),
}
