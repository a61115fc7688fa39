/* The current record of a tenant. Lists may be hours old, and colleagues change tenants meanwhile. */
import { cloudCenterApi } from '@/core/api/cloud'
import { tenantApi } from '@/core/api/tenants'
import type { OnboardedTenant, TenantRecord } from '@/core/records/tenants'

/** The record in the list of tenants. */
export const loadTenant = async ({ tenantId, tenantCode }: TenantRecord) =>
  (await tenantApi.tenants({ keyword: tenantCode })).find((row) => row.tenantId === tenantId)

/** The record in the list of onboarded customers. */
export const loadCustomer = async ({ tenantId, tenantCode }: OnboardedTenant) =>
  (await cloudCenterApi.onboardList(tenantCode)).find((row) => row.tenantId === tenantId)
