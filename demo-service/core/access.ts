/*
 * Every call of an area is wrapped in `guests`, `signedIn` or `allow`; without one, the area doesn't compile.
 * The client's routes open for any signed-in user in several consoles, so the service has to check rights
 * itself. Each function takes one handler, or a group of them:
 *
 *     'GET /api/v1/ec/theme/list': guests(listOf(themes)),
 *     ...allow('ec:theme:manage', {
 *       'POST /api/v1/ec/theme': addTo(themes, theme),
 *       'DELETE /api/v1/ec/theme/{id}': removeFrom(themes),
 *     }),
 */
import type { Right } from '../accounts/roles'
import type { Caller, Handler } from './call'

/** With a list, the caller needs at least one of its roles or permission codes. */
export type Access = 'guests' | 'signed-in' | readonly Right[]

export interface GuardedHandler {
  access: Access
  handler: Handler
}

/** The calls of one subject, named "METHOD /path/{parameter}". */
export type Area = Record<string, GuardedHandler>

type Group = Record<string, Handler>
type Guarded<Handlers> = Handlers extends Handler ? GuardedHandler : Area

const guard = <Handlers extends Handler | Group>(access: Access, handlers: Handlers) =>
  (typeof handlers === 'function'
    ? { access, handler: handlers }
    : Object.fromEntries(
        Object.entries(handlers).map(([name, handler]) => [name, { access, handler }]),
      )) as Guarded<Handlers>

/** Open to everybody. `call.caller` is null for a guest. */
export const guests = <Handlers extends Handler | Group>(handlers: Handlers) => guard('guests', handlers)

/** Open to every signed-in user, visitors included. `ownRecords` limits them to their own records. */
export const signedIn = <Handlers extends Handler | Group>(handlers: Handlers) => guard('signed-in', handlers)

/** Open to callers with the role or permission code, or with one of several. */
export const allow = <Handlers extends Handler | Group>(
  rights: Right | readonly Right[],
  handlers: Handlers,
) => guard(typeof rights === 'string' ? [rights] : rights, handlers)

/** Whether the caller has one of the roles or permission codes; the platform operator has all. */
export const hasAnyRight = (caller: Caller, rights: readonly Right[]): boolean =>
  caller.roleCode === 'PLATFORM_ADMIN' ||
  rights.some((right) => right === caller.roleCode || caller.permissions.includes(right))
