/*
 * Lists, uploads and removes operation manuals, each of which belongs to one tenant. The file
 * itself is stored separately, and the record holds its URL so that both can be removed together.
 * All calls require the right to manage accounts.
 */
import { fileSize } from '../../src/core/lib/fileSize'
import type { OperationManual } from '../../src/core/records/accounts'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { deleteFile, saveFile } from '../core/files'
import { listOf, recordFrom } from '../core/lists'
import { refuse } from '../core/refusal'
import { platformWide, records } from '../core/world'
import { checkedTenantIdOf, tenantIdOf } from './staff'

interface Manual extends OperationManual {
  tenantId: number
  url: string
}

const MISSING = '操作手册不存在或已删除'

/** One table for all tenants, because the operator's request to remove a manual doesn't say whose it is. */
const manuals = platformWide(records<Manual>('fileId', () => [], MISSING))

async function upload(call: Call): Promise<void> {
  // Comes before the upload is saved, so a request refused here leaves no file behind.
  const tenantId = checkedTenantIdOf(call)
  const { url, name, size } = await saveFile(call, ['document', 'text', 'picture'], { asDownload: true })
  const about = { fileName: name, sizeText: fileSize(size), createTime: call.scope.time() }
  manuals(call).add({ ...about, tenantId, url })
}

function remove(call: Call): void {
  const { fileId, tenantId, url } = recordFrom(manuals, call)
  // Users without a tenant may remove any manual. For others, a manual of another tenant gets the
  // same reply as one that doesn't exist.
  if (call.user.tenantId !== null && call.user.tenantId !== tenantId) refuse(MISSING)
  // The record goes first, so the list doesn't offer a manual whose file is already gone.
  manuals(call).remove(fileId)
  deleteFile(call, url)
}

export const manualArea: Area = allow('menu:system:user', {
  'GET /api/v1/user/manage/manual/list': listOf(manuals, {
    only: ({ tenantId }, call) => tenantId === tenantIdOf(call),
  }),
  'POST /api/v1/user/manage/manual/upload': upload,
  'POST /api/v1/user/manage/manual/{fileId}/delete': remove,
})
