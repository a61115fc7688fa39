/*
 * Holds the table of tenants, which starts with the demo tenant, and finds one by its id.
 */
import { records, DEMO_TENANT_ID, type World } from './core/world'

export interface Tenant {
  tenantId: number
  tenantCode: string
  tenantName: string
  expireDate: string
  locked: boolean
}

/** One table behind the operator's lists, the commerce tenants and sign-in. */
export const tenants = records<Tenant>(
  'tenantId',
  (scope) => [
    {
      tenantId: DEMO_TENANT_ID,
      tenantCode: 'CWYX',
      tenantName: '澄湾岩汐国家地质公园',
      expireDate: scope.day(400),
      locked: false,
    },
  ],
  '租户不存在',
)

/**
 * Reads the table in the platform's scope, so callers need only the world and no tenant's scope.
 */
export const tenantOf = (world: World, tenantId: number) => tenants(world.platform).find(tenantId)
