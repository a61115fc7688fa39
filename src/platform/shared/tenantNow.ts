/* A tenant as the service has it now. The operators' lists stay open for hours while colleagues work. */
import { cloudCenterApi } from '@/core/api/cloud'
import { tenantApi } from '@/core/api/tenants'
import type { OnboardedTenant, TenantRecord } from '@/core/records/tenants'

/** Its row in the registry. */
export const tenantNow = async ({ tenantId, tenantCode }: TenantRecord) =>
  (await tenantApi.tenants({ keyword: tenantCode })).find((row) => row.tenantId === tenantId)

/** Its row among the onboarded customers. */
export const customerNow = async ({ tenantId, tenantCode }: OnboardedTenant) =>
  (await cloudCenterApi.onboardList(tenantCode)).find((row) => row.tenantId === tenantId)
