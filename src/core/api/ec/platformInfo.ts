/*
 * Reads and edits the rules and the company profile of the platform. The calls under `admin` page
 * through the rules and make the changes, and those changes answer with a `Tip`.
 */
import { apiPath, ecHttp } from '@/core/http'
import type { EcPageQuery, Id } from '@/core/records/common'
import type {
  AdminRule,
  CompanyProfile,
  CompanyWrite,
  RuleListReply,
  RuleWrite,
} from '@/core/records/ec/platformInfo'

/**
 * A null reply and a missing `tip` both mean that there is no message to show.
 */
type Tip = { tip?: string } | null

interface RuleQuery extends EcPageQuery {
  keyword?: string
  category?: string
  status?: number
}

export const ecPlatformInfoApi = {
  // An empty category becomes `undefined`, so `ruleList('')` and `ruleList()` send the same query.
  ruleList: (category?: string) =>
    ecHttp.get<RuleListReply | null>('/api/v1/ec/platform/rule/list', { category: category || undefined }),
  ruleDetail: (id: Id) => ecHttp.get<AdminRule>(apiPath`/api/v1/ec/platform/rule/${id}`),
  company: () => ecHttp.get<CompanyProfile | null>('/api/v1/ec/platform/company'),
  adminRuleList: ecHttp.pageOf<AdminRule, RuleQuery>('/api/v1/ec/platform/admin/rule/list'),
  saveRule: (body: RuleWrite) => ecHttp.post<Tip>('/api/v1/ec/platform/admin/rule/save', body),
  // The status travels in the body here, not in `params`.
  ruleStatus: (id: Id, status: number) =>
    ecHttp.put<Tip>(apiPath`/api/v1/ec/platform/admin/rule/${id}/status`, { status }),
  removeRule: (id: Id) => ecHttp.del<Tip>(apiPath`/api/v1/ec/platform/admin/rule/${id}`),
  saveCompany: (body: CompanyWrite) => ecHttp.post<Tip>('/api/v1/ec/platform/admin/company/save', body),
}
