/*
 * Holds the contracts and the uploaded contract files in two collections, linked by objectKey.
 * Uploads start empty, while contracts start with ones built from the tenants' own names, contacts
 * and terms.
 */
import type { ContractDates, ContractTexts } from '../../src/core/records/contracts'
import { platformWide, records, type Scope } from '../core/world'
import { tenants, type Tenant } from '../tenants/tenantBook'

export interface Contract extends Partial<ContractTexts>, Partial<ContractDates> {
  id: number
  /**
   * Optional, so code that reads a contract must allow for one without a tenant.
   */
  tenantId?: number
  amountCent?: number
  /** The key of its uploaded file. */
  objectKey?: string
  recognizeLevel: string
  recognizeMsg: string
}

/** An uploaded contract file. Contracts refer to it by its key and never by its address. */
export interface Upload {
  objectKey: string
  fileName: string
  fileUrl: string
  fileSize: number
  fileType: string
}

export const uploads = platformWide(records<Upload>('objectKey', () => [], '合同文件不存在，请重新上传'))

/** The seeded contract of a tenant. Some milestones have no date yet. */
function seedContract(scope: Scope, tenant: Tenant, at: number): Partial<Contract> {
  const { tenantId, name, contacts, terms } = tenant
  // A tenant without contacts leaves contact undefined, and with it the name and phone of party A.
  const [contact] = contacts
  // The position at varies the examples: 0 leaves all three milestones without a date, 1 dates
  // them all, 2 lacks only nodeHardware and 3 has only nodeHardware.
  return {
    tenantId,
    contractNo: `HT-${terms.contractStart.slice(0, 4)}-${String(at + 1).padStart(3, '0')}`,
    projectName: `${name}智慧票务项目`,
    partyA: name,
    partyAContact: contact?.name,
    partyAPhone: contact?.phone,
    partyB: '澄湖数码科技有限公司',
    partyBContact: '陆望川',
    partyBPhone: '0574-66180088',
    signDate: terms.contractStart,
    startDate: terms.contractStart,
    endDate: terms.contractEnd,
    nodeFirstCheck: at % 3 ? scope.day(-60 - at) : undefined,
    nodeHardware: at % 2 ? scope.day(-40 - at) : undefined,
    nodeOnline: at % 3 ? scope.day(-30 - at) : undefined,
    amountCent: terms.feeCent,
    recognizeLevel: ['FULL', 'PARTIAL', 'MANUAL'][at % 3],
    recognizeMsg: '',
  }
}

export const contracts = platformWide(
  records<Contract>(
    'id',
    (scope) =>
      tenants(scope)
        .all()
        .slice(0, 7)
        .map((tenant, index) => seedContract(scope, tenant, index)),
    '合同不存在或已删除',
  ),
)
