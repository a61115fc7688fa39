/*
 * Who may make a call stands beside it; without one of these words an area doesn't compile. The client's
 * routes open for any signed-in user in several consoles, so the service has to look itself. Each word
 * takes one handler, or a group of them:
 *
 *     'GET /api/v1/ec/theme/list': guests(listOf(themes)),
 *     ...allow('ec:theme:manage', {
 *       'POST /api/v1/ec/theme': addTo(themes, theme),
 *       'DELETE /api/v1/ec/theme/{id}': removeFrom(themes),
 *     }),
 */
import type { Right } from '../accounts/roles'
import type { Caller, Handler } from './call'

/** One of several roles and permission codes is enough. */
export type Access = 'guests' | 'signed-in' | readonly Right[]

export interface Answer {
  access: Access
  handler: Handler
}

/** The calls of one subject, named "METHOD /path/{parameter}". */
export type Area = Record<string, Answer>

type Group = Record<string, Handler>
type Granted<Given> = Given extends Handler ? Answer : Area

const grant = <Given extends Handler | Group>(access: Access, given: Given) =>
  (typeof given === 'function'
    ? { access, handler: given }
    : Object.fromEntries(
        Object.entries(given).map(([name, handler]) => [name, { access, handler }]),
      )) as Granted<Given>

/** Also who hasn't signed in; `call.caller` tells who has. */
export const guests = <Given extends Handler | Group>(given: Given) => grant('guests', given)

/** Every user, visitors among them; `own` of `own.ts` keeps them to what is theirs. */
export const signedIn = <Given extends Handler | Group>(given: Given) => grant('signed-in', given)

/** Whoever has the role or permission code, or one of several. */
export const allow = <Given extends Handler | Group>(rights: Right | readonly Right[], given: Given) =>
  grant(typeof rights === 'string' ? [rights] : rights, given)

/** Whether the caller has one of the roles or permission codes; the platform operator has all. */
export const holds = (caller: Caller, wanted: readonly Right[]): boolean =>
  caller.roleCode === 'PLATFORM_ADMIN' ||
  wanted.some((right) => right === caller.roleCode || caller.permissions.includes(right))
