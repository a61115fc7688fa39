/* The operator's customers with their contracts, databases and super-administrators. */
import { PASSWORD_RULES } from '../../src/core/accounts/passwordRules'
import { centsOf, yuanOf } from '../../src/core/lib/money'
import { provinceNames } from '../../src/core/lib/regions'
import { UPGRADE_SYSTEMS, type CloudDicts } from '../../src/core/records/cloud'
import {
  FEE_PATTERN,
  ONBOARD_PAY_METHODS,
  type OnboardedTenant,
  type OnboardResult,
} from '../../src/core/records/tenants'
import { passwordBy, userName } from '../accounts/accountRules'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { cents, day, arrayOf, mobile, oneOf, optional, withMessage, text, type Reader } from '../core/input'
import { filtered, recordFrom } from '../core/lists'
import { backupDatabase, databaseList, databasesOf, mainDatabase } from './databases'
import { billContract, statements } from './statementBook'
import { adminOf, assignAdmin, suggestedAccount } from './tenantAdmin'
import { tenants, type Tenant } from './tenantBook'
import { addModules, createTenant } from './tenantOpening'
import { scenicTypeName, scenicTypeNames, suspensionOf } from './tenantView'

/**
 * The texts serve as keys too: openServices matches some of them exactly through
 * MODULE_OF_SERVICE, so a label changed here must be changed there as well.
 */
const SERVICE_ITEMS = [
  '票务系统',
  '电商平台',
  '闸机与自助机',
  '手持机检票',
  '会员卡与年卡',
  '旅行社团队预约',
  '领导驾驶舱',
  '现场安装培训',
  '驻场运维',
]

/** The services that are product modules. They are included in the fee of the contract. */
const MODULE_OF_SERVICE = { 票务系统: 'ticket', 电商平台: 'ecommerce', 领导驾驶舱: 'cockpit' }

/**
 * Adds the modules behind the agreed services. With 票务系统 and 驻场运维 in the contract, codes is
 * ['ticket'], because the second has no module. Taking an item out of the contract doesn't
 * withdraw its module here.
 */
function openServices({ scope }: Call, tenant: Tenant): void {
  const codes = Object.entries(MODULE_OF_SERVICE).flatMap(([item, code]) =>
    tenant.terms.serviceItems.includes(item) ? code : [],
  )
  addModules(scope, tenant, codes)
}

/** Reads the fee, which is sent in yuan: "68000.5". */
const feeCent: Reader<number> = (_value, name, call) => {
  // The contract calls the field feeCent but the request sends feeYuan, so the value passed in is
  // ignored and the input is read directly.
  const yuan = String(call.input.feeYuan)
  // Only text that matches the pattern is converted. Other text reaches cents as undefined.
  return cents(FEE_PATTERN.test(yuan) ? centsOf(Number(yuan)) : undefined, name, call)
}

/**
 * Fields that readContract doesn't pick out by name end up in the tenant's terms, so a field added
 * here is stored there and shown by contractView.
 */
const contract = {
  name: withMessage('请填写景区名称', text(60)),
  province: withMessage('请选择省份', oneOf(provinceNames())),
  city: optional(text(30), ''),
  scenicType: optional(text(40), ''),
  serviceItems: arrayOf(text(40), 50),
  contractStart: withMessage('请选择开通日期', day),
  contractEnd: withMessage('请选择合同截止日期', day),
  feeCent: withMessage('费用只能是数字，最多两位小数', feeCent),
  payMethod: oneOf(ONBOARD_PAY_METHODS),
  contactName: optional(text(40), ''),
  contactPhone: optional(withMessage('请输入 11 位有效手机号', mobile)),
  remark: optional(text(200), ''),
}

function readContract({ read }: Call, current?: Tenant) {
  const { name, province, city, scenicType, contactName, contactPhone, ...terms } = read(contract)
  // The form edits only the first contact. On an update, the others are carried over unchanged.
  const [contact, ...others] = current?.contacts ?? []
  // An omitted phone keeps the recorded one, whereas an omitted name becomes blank.
  const phone = contactPhone ?? contact?.phone ?? ''
  const contacts = [...(contactName || phone ? [{ name: contactName, phone }] : []), ...others]
  return { name, province, city, scenicType, contacts, terms }
}

/** The end of the contract, or of the tenant's term if that was extended. */
const contractEndOf = ({ terms: { contractEnd }, expireDate }: Tenant) =>
  expireDate > contractEnd ? expireDate : contractEnd

const regionText = ({ province, city }: Tenant) => province + city

const identifiersOf = (tenant: Tenant): Required<OnboardResult> & { name: string } => ({
  name: tenant.name,
  regionText: regionText(tenant),
  scenicIdNo: tenant.scenicIdNo,
  tenantCode: tenant.tenantCode,
  mainDbName: mainDatabase(tenant),
  backupDbName: backupDatabase(tenant),
  suggestAccount: suggestedAccount(tenant),
})

function contractView({ scope }: Call, tenant: Tenant): OnboardedTenant {
  const { tenantId, province, city, scenicType, contacts, terms } = tenant
  // Taking the fee in cents out of the terms keeps it out of the spread below. The reply carries
  // it as feeYuan.
  const { feeCent: fee, ...agreed } = terms
  // contractEnd has to follow the spread of agreed, or the original end would replace the extended
  // one. updateOnboard compares the submitted date with the one shown here.
  return {
    tenantId,
    ...identifiersOf(tenant),
    province,
    city,
    scenicType,
    scenicTypeDesc: scenicTypeName(tenant),
    ...agreed,
    contractEnd: contractEndOf(tenant),
    serviceItemsText: terms.serviceItems.join('、'),
    feeYuan: yuanOf(fee),
    payMethodDesc: ONBOARD_PAY_METHODS[terms.payMethod],
    contactName: contacts[0]?.name,
    contactPhone: contacts[0]?.phone,
    ...suspensionOf(tenant),
    adminAccount: adminOf(scope, tenant)?.username ?? '',
  }
}

/**
 * The views are built before filtering because contactName is a field of the view, not of the
 * tenant.
 */
const onboardList = (call: Call) =>
  filtered(
    tenants(call)
      .all()
      .map((tenant) => contractView(call, tenant)),
    call,
    { search: ['name', 'tenantCode', 'scenicIdNo', 'contactName'] },
  )

/**
 * The tenant has to exist first, because openServices and billContract both work from its recorded
 * terms. Its term starts out equal to the contract's.
 */
function onboard(call: Call) {
  const fields = readContract(call)
  const tenant = createTenant(call, { ...fields, expireDate: fields.terms.contractEnd })
  openServices(call, tenant)
  billContract(call.scope, tenant)
  return identifiersOf(tenant)
}

/**
 * Corrects a contract. If it ends on 2027-12-31 and the term was extended to 2028-12-31, the list
 * shows the later date. Sending that back changes neither date, while a different date becomes the
 * end of both.
 */
function updateOnboard(call: Call): void {
  const tenant = recordFrom(tenants, call)
  const fields = readContract(call, tenant)
  // This is the same object as in fields, so the end that is set below reaches the tenant through
  // Object.assign.
  const { terms } = fields
  // An unchanged end can be that of a renewal, which has a bill of its own. Then the contract keeps its original end.
  if (terms.contractEnd === contractEndOf(tenant)) terms.contractEnd = tenant.terms.contractEnd
  else tenant.expireDate = terms.contractEnd
  statements(call) // Seeds the paid bills before the fee changes, because they are derived from it.
  // Replaces the terms as a whole and leaves properties outside the form, such as adminId, alone.
  // The next two calls read the new terms, so they have to follow.
  Object.assign(tenant, fields)
  openServices(call, tenant)
  billContract(call.scope, tenant)
}

/**
 * Both fields may be missing, and assignAdmin then fills in the suggested name or a random
 * password. The reply includes the password, which is how the operator learns a generated one.
 */
function assign(call: Call) {
  const tenant = recordFrom(tenants, call)
  const fields = call.read({
    username: optional(userName),
    password: optional(passwordBy(PASSWORD_RULES.staff)),
  })
  return {
    tenantName: tenant.name,
    scenicIdNo: tenant.scenicIdNo,
    ...assignAdmin(call.scope, tenant, fields),
  }
}

export const onboardingArea: Area = allow('PLATFORM_ADMIN', {
  'GET /api/v1/cloud/dicts': (): CloudDicts => ({
    scenicTypes: scenicTypeNames,
    serviceItems: SERVICE_ITEMS,
    upgradeSystems: UPGRADE_SYSTEMS,
  }),
  'GET /api/v1/cloud/tenant/onboard-list': onboardList,
  'POST /api/v1/cloud/tenant/onboard': onboard,
  'PUT /api/v1/cloud/tenant/onboard/{tenantId}': updateOnboard,
  'POST /api/v1/cloud/tenant/{tenantId}/admin-account': assign,
  'GET /api/v1/cloud/tenant/{tenantId}/db': (call) => databasesOf(call.scope, recordFrom(tenants, call)),
  'GET /api/v1/cloud/tenant/{tenantId}/db/export': (call) => ({
    csv: databaseList(call.scope, recordFrom(tenants, call)),
  }),
})
