/* What the park publishes about itself: its rules, and the company behind it. */
import {
  RULE_CATEGORIES,
  type CompanyHonor,
  type CompanyProfile,
  type CompanyQualification,
} from '../../../src/core/records/ec/platformInfo'
import { allow, guests, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import {
  day,
  flag,
  fromJson,
  group,
  many,
  oneOf,
  optional,
  saying,
  sentAs,
  text,
  whole,
  type Fields,
} from '../../core/input'
import { by, changeIn, pageOf, recordOf, removeFrom, saveIn } from '../../core/kept'
import { refuse } from '../../core/refusal'
import { pictureAddress } from '../pictures'
import { companies, profileOf } from './companyBook'
import { published, rowOf, rules, type Rule } from './ruleBook'

const rule: Fields<Omit<Rule, 'id' | 'categoryText'>> = {
  ruleCode: saying('请填写规则编码，最多 40 个字', text(40)),
  title: saying('请填写标题，最多 80 个字', text(80)),
  category: oneOf(RULE_CATEGORIES),
  summary: optional(text(200), ''),
  content: saying('请填写规则正文，最多 20000 个字', text(20_000)),
  version: optional(text(20), ''),
  effectiveDate: optional(day, ''),
  sortOrder: whole(0, 999),
  status: flag,
}

const save = saveIn(rules, rule)

function saveRule(call: Call) {
  const { ruleCode } = call.read({ ruleCode: rule.ruleCode })
  const others = rules(call).where(({ id }) => String(id) !== String(call.input.id))
  if (others.some((other) => other.ruleCode === ruleCode)) refuse('规则编码已被使用')
  save(call)
}

const words = (most: number) => optional(text(most), '')

const qualification: Fields<CompanyQualification> = {
  name: text(100),
  no: words(100),
  issuer: words(100),
  validUntil: words(60),
  url: words(500),
}

const honour: Fields<CompanyHonor> = { year: words(20), title: text(100), desc: words(300) }

const company: Fields<Omit<CompanyProfile, 'id' | 'updateTime'>> = {
  companyName: saying('请填写公司全称，最多 100 个字', text(100)),
  shortName: words(40),
  intro: words(5000),
  logoUrl: optional(pictureAddress, ''),
  coverUrl: optional(pictureAddress, ''),
  licenseUrl: optional(pictureAddress, ''),
  address: words(200),
  contactPhone: words(20),
  contactEmail: words(100),
  website: words(200),
  creditCode: words(18),
  legalPerson: words(40),
  registeredCapital: words(60),
  establishedDate: optional(day, ''),
  businessScope: words(2000),
  qualList: sentAs('qualJson', fromJson(many(group(qualification)))),
  honorList: sentAs('honorJson', fromJson(many(group(honour)))),
}

/** There is only the one: a second first save changes it as well. */
function saveCompany(call: Call): void {
  const profile = { ...call.read(company), updateTime: call.scope.time() }
  const known = profileOf(call)
  if (known) companies(call).change(known.id, profile)
  else companies(call).add(profile)
}

export const platformInfoArea: Area = {
  ...guests({
    'GET /api/v1/ec/platform/rule/list': ({ scope, query }) => published(scope, query.category),
    'GET /api/v1/ec/platform/company': ({ scope }) => profileOf(scope),
  }),
  ...allow('ec:platform:info:manage', {
    'GET /api/v1/ec/platform/rule/{id}': recordOf(rules),
    'GET /api/v1/ec/platform/admin/rule/list': pageOf(rules, {
      search: ['title', 'summary', 'ruleCode'],
      same: ['category', 'status'],
      order: by('sortOrder'),
      view: rowOf,
    }),
    'POST /api/v1/ec/platform/admin/rule/save': saveRule,
    'PUT /api/v1/ec/platform/admin/rule/{id}/status': changeIn(rules, { status: flag }),
    'DELETE /api/v1/ec/platform/admin/rule/{id}': removeFrom(rules),
    'POST /api/v1/ec/platform/admin/company/save': saveCompany,
  }),
}
