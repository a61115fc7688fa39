import { signedIn, type Area } from '../core/access'
import type { Call } from '../core/call'
import { moduleCatalogOf, tenants } from './tenantBook'

/** The operator asks for any tenant, everybody else sees their own. */
function catalogueFor(call: Call) {
  const tenantId = call.user.tenantId ?? call.query.tenantId
  return moduleCatalogOf(tenantId ? tenants(call).get(tenantId) : undefined)
}

export const subscriptionArea: Area = {
  'GET /api/v1/module/catalog': signedIn(catalogueFor),
}
