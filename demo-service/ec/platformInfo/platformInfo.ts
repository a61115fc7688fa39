/* The park's public rules and its company profile. */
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
  objectOf,
  arrayOf,
  oneOf,
  optional,
  withMessage,
  sentAs,
  text,
  integer,
  type Fields,
} from '../../core/input'
import { by, changeIn, pageOf, recordOf, removeFrom, saveIn } from '../../core/lists'
import { refuse } from '../../core/refusal'
import { pictureAddress } from '../pictures'
import { companies, profileOf } from './companyBook'
import { published, rowOf, ruleArticles, type Rule } from './ruleBook'

/**
 * Optional texts fall back to an empty string, so a stored rule has no undefined fields. The
 * `Omit` makes the compiler ask for a reader here when Rule gets a new field.
 */
const rule: Fields<Omit<Rule, 'id' | 'categoryText'>> = {
  ruleCode: withMessage('请填写规则编码，最多 40 个字', text(40)),
  title: withMessage('请填写标题，最多 80 个字', text(80)),
  category: oneOf(RULE_CATEGORIES),
  summary: optional(text(200), ''),
  content: withMessage('请填写规则正文，最多 20000 个字', text(20_000)),
  version: optional(text(20), ''),
  effectiveDate: optional(day, ''),
  sortOrder: integer(0, 999),
  status: flag,
}

/**
 * Built once and called by `saveRule` after its own check, because the general save knows nothing
 * of unique codes.
 */
const save = saveIn(ruleArticles, rule)

/**
 * Reads the code alone first, to compare it with the other rules; `save` then reads and checks all
 * fields.
 */
function saveRule(call: Call) {
  const { ruleCode } = call.read({ ruleCode: rule.ruleCode })
  // The rule being edited must not count as its own duplicate. Ids are compared as text, since the
  // input may hold a string where the record holds a number. A new rule has no id, so it is
  // compared with all rules.
  const others = ruleArticles(call).where(({ id }) => String(id) !== String(call.input.id))
  if (others.some((other) => other.ruleCode === ruleCode)) refuse('规则编码已被使用')
  save(call)
}

/**
 * For texts that may be missing: they are stored as an empty string.
 */
const optionalText = (maxLength: number) => optional(text(maxLength), '')

/**
 * Only the name is required. `validUntil` is free text and not a day, because a certificate may
 * also be valid for an unlimited time, as '长期' in the seeds.
 */
const qualification: Fields<CompanyQualification> = {
  name: text(100),
  no: optionalText(100),
  issuer: optionalText(100),
  validUntil: optionalText(60),
  url: optionalText(500),
}

/**
 * An honour needs only its title; the year is text, too.
 */
const honour: Fields<CompanyHonor> = { year: optionalText(20), title: text(100), desc: optionalText(300) }

/**
 * The three pictures must be addresses of this service's own files. The two lists arrive as JSON
 * text under the names `qualJson` and `honorJson`, and each entry is checked after parsing.
 */
const company: Fields<Omit<CompanyProfile, 'id' | 'updateTime'>> = {
  companyName: withMessage('请填写公司全称，最多 100 个字', text(100)),
  shortName: optionalText(40),
  intro: optionalText(5000),
  logoUrl: optional(pictureAddress, ''),
  coverUrl: optional(pictureAddress, ''),
  licenseUrl: optional(pictureAddress, ''),
  address: optionalText(200),
  contactPhone: optionalText(20),
  contactEmail: optionalText(100),
  website: optionalText(200),
  creditCode: optionalText(18),
  legalPerson: optionalText(40),
  registeredCapital: optionalText(60),
  establishedDate: optional(day, ''),
  businessScope: optionalText(2000),
  qualList: sentAs('qualJson', fromJson(arrayOf(objectOf(qualification)))),
  honorList: sentAs('honorJson', fromJson(arrayOf(objectOf(honour)))),
}

/** Changes the existing profile, if there is one: a park has only one. */
function saveCompany(call: Call): void {
  // The time is set here, as the client does not send it.
  const profile = { ...call.read(company), updateTime: call.scope.time() }
  const existing = profileOf(call)
  // Changing by the existing id keeps the number of profiles at one; only the first save adds a
  // record.
  if (existing) companies(call).change(existing.id, profile)
  else companies(call).add(profile)
}

/**
 * Guests get the rules through `published` and the profile as stored. The list for administrators
 * pages over the stored rules and can filter by status. Everything that writes needs the
 * permission.
 */
export const platformInfoArea: Area = {
  ...guests({
    'GET /api/v1/ec/platform/rule/list': ({ scope, query }) => published(scope, query.category),
    'GET /api/v1/ec/platform/company': ({ scope }) => profileOf(scope),
  }),
  ...allow('ec:platform:info:manage', {
    'GET /api/v1/ec/platform/rule/{id}': recordOf(ruleArticles),
    'GET /api/v1/ec/platform/admin/rule/list': pageOf(ruleArticles, {
      search: ['title', 'summary', 'ruleCode'],
      filterBy: ['category', 'status'],
      order: by('sortOrder'),
      view: rowOf,
    }),
    'POST /api/v1/ec/platform/admin/rule/save': saveRule,
    'PUT /api/v1/ec/platform/admin/rule/{id}/status': changeIn(ruleArticles, { status: flag }),
    'DELETE /api/v1/ec/platform/admin/rule/{id}': removeFrom(ruleArticles),
    'POST /api/v1/ec/platform/admin/company/save': saveCompany,
  }),
}
