/*
 * Serves the contract pages of the platform: upload, create, change, list, sum up and delete. An
 * upload stores the file and returns a draft read from its text, but creates no contract; a later
 * create request names the file by its `objectKey`. Contracts and uploads are kept in separate
 * books, and the view joins them with the tenant for each reply.
 */
import type { ContractRecord, ContractUploadReply } from '../../src/core/records/contracts'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { deleteFile, saveFile, textIn } from '../core/files'
import { cents, codeIn, day, idIn, optional, text, type Fields } from '../core/input'
import { addTo, changeIn, filtered, recordFrom } from '../core/lists'
import { tenantOf, tenants } from '../tenants/tenantBook'
import { contracts, uploads, type Contract } from './contractBook'
import { readContract } from './contractReading'

const line = optional(text(120))
const date = optional(day)

/**
 * The update route accepts just these fields, so the file and the recognition result stay as they
 * were at creation.
 */
const contractFields = {
  tenantId: optional(idIn(tenants)),
  contractNo: line,
  projectName: line,
  partyA: line,
  partyAContact: line,
  partyAPhone: line,
  partyB: line,
  partyBContact: line,
  partyBPhone: line,
  signDate: date,
  startDate: date,
  endDate: date,
  nodeFirstCheck: date,
  nodeHardware: date,
  nodeOnline: date,
  nodeFinalCheck: date,
  amountCent: optional(cents),
  remark: optional(text(500)),
} satisfies Partial<Fields<Contract>>

/**
 * A file can only be added to a new contract. Its name and address come from `uploads`, not from the request.
 */
const newContractFields = {
  ...contractFields,
  objectKey: optional(codeIn(uploads)),
  recognizeLevel: optional(text(10), 'MANUAL'),
  recognizeMsg: optional(text(200), ''),
}

const yuan = (amountCent: number) => (amountCent / 100).toFixed(2)

/**
 * Amounts are stored in cents and leave as text in yuan, so 995 becomes "9.95". A missing amount
 * becomes null, which differs from "0.00".
 */
function contractView({ amountCent, ...contract }: Contract, { scope }: Call): ContractRecord {
  const tenant = contract.tenantId ? tenantOf(scope, contract.tenantId) : undefined
  // Spreading undefined adds nothing, so a contract without a file simply lacks the file fields.
  return {
    ...contract,
    ...(contract.objectKey && uploads(scope).find(contract.objectKey)),
    tenantName: tenant?.name,
    scenicIdNo: tenant?.scenicIdNo,
    amountYuan: amountCent === undefined ? null : yuan(amountCent),
  }
}

function list(call: Call): ContractRecord[] {
  // The views are built before filtering because the search covers `tenantName`, which
  // `contractView` adds.
  const rows = contracts(call)
    .all()
    .map((contract) => contractView(contract, call))
  return filtered(rows, call, {
    search: ['contractNo', 'projectName', 'tenantName', 'partyA', 'partyB', 'partyAContact', 'partyBContact'],
    filterBy: ['tenantId'],
  })
}

function summary(call: Call) {
  const all = contracts(call).all()
  // Contracts with any other level, including PARTIAL, count as manual, so both counts add up to
  // the total.
  const full = all.filter(({ recognizeLevel }) => recognizeLevel === 'FULL').length
  return {
    total: all.length,
    amountYuan: yuan(all.reduce((sum, { amountCent = 0 }) => sum + amountCent, 0)),
    fullCount: full,
    manualCount: all.length - full,
  }
}

/**
 * `readContract` looks for 16 fields: 5 found and 11 missed give PARTIAL, and FULL needs all 16.
 */
function recognitionLevel(foundCount: number, missedCount: number): string {
  if (!foundCount) return 'NONE'
  return missedCount ? 'PARTIAL' : 'FULL'
}

function recognitionMessage(content: string | undefined, foundCount: number): string {
  if (content === undefined) return '演示服务只读取纯文本，此文件已保存，请手工填写要素'
  return foundCount ? `识别出 ${foundCount} 项要素，请核对` : '没有识别出合同要素，请手工填写'
}

async function upload(call: Call): Promise<ContractUploadReply> {
  const { url, name, size } = await saveFile(call, ['document', 'text'])
  // The key is the last part of the file's URL. The type is what follows the last dot, in lower
  // case: "a.b.PDF" gives "pdf", and a name without a dot gives an empty type.
  const { objectKey, fileName, fileSize, fileType } = uploads(call).add({
    objectKey: url.split('/').at(-1),
    fileName: name,
    fileUrl: url,
    fileSize: size,
    fileType: name.includes('.') ? name.split('.').at(-1)!.toLowerCase() : '',
  })
  // An undefined body means that the file couldn't be read as text. The draft is then empty as for
  // a text without labels, but `recognitionMessage` needs the difference to choose its wording.
  const body = textIn(call, url)
  const { draft, missedFields } = readContract(body ?? '')
  const foundCount = Object.keys(draft).length
  // Only a tenant whose name equals the text of party A exactly is suggested. Otherwise the
  // draft's `tenantId` is null.
  const customer = tenants(call)
    .all()
    .find((tenant) => tenant.name === draft.partyA)
  return {
    recognize: {
      level: recognitionLevel(foundCount, missedFields.length),
      message: recognitionMessage(body, foundCount),
      missedFields,
      fileType: fileType.toUpperCase() || '未知格式',
      textLength: body?.length ?? 0,
    },
    draft: { ...draft, tenantId: customer?.tenantId ?? null },
    file: { objectKey, fileName, url, sizeByte: fileSize, ext: fileType },
  }
}

/** Deletes a contract, and also its file unless another contract uses it. */
function remove(call: Call): void {
  const { id, objectKey } = recordFrom(contracts, call)
  contracts(call).remove(id)
  // The contract must be gone from the book before this check. It would otherwise find itself as a
  // user of the file, and the file would never be deleted.
  if (!objectKey || contracts(call).where((one) => one.objectKey === objectKey).length) return
  deleteFile(call, objectKey)
  uploads(call).remove(objectKey)
}

export const contractArea: Area = allow('PLATFORM_ADMIN', {
  'GET /api/v1/cloud/contract/summary': summary,
  'GET /api/v1/cloud/contract/list': list,
  'POST /api/v1/cloud/contract/upload': upload,
  'POST /api/v1/cloud/contract/create': addTo(contracts, newContractFields),
  'PUT /api/v1/cloud/contract/update': changeIn(contracts, contractFields),
  'DELETE /api/v1/cloud/contract/{contractId}': remove,
})
