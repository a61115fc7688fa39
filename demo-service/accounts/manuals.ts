import { fileSize } from '../../src/core/lib/fileSize'
import type { OperationManual } from '../../src/core/records/accounts'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { dropFile, keepFile } from '../core/files'
import { listOf, named } from '../core/kept'
import { refuse } from '../core/refusal'
import { platformWide, records } from '../core/world'
import { parkFrom, parkOf } from './staff'

interface Manual extends OperationManual {
  tenantId: number
  url: string
}

const MISSING = '操作手册不存在或已删除'

/** In one table, for the operator removes a manual without saying whose it is. */
const manuals = platformWide(records<Manual>('fileId', () => [], MISSING))

async function upload(call: Call): Promise<void> {
  const tenantId = parkFrom(call)
  const { url, name, size } = await keepFile(call, ['document', 'text', 'picture'], { asDownload: true })
  const about = { fileName: name, sizeText: fileSize(size), createTime: call.scope.time() }
  manuals(call).add({ ...about, tenantId, url })
}

function remove(call: Call): void {
  const { fileId, tenantId, url } = named(manuals, call)
  if (call.user.tenantId !== null && call.user.tenantId !== tenantId) refuse(MISSING)
  manuals(call).remove(fileId)
  dropFile(call, url)
}

export const manualArea: Area = allow('menu:system:user', {
  'GET /api/v1/user/manage/manual/list': listOf(manuals, {
    only: ({ tenantId }, call) => tenantId === parkOf(call),
  }),
  'POST /api/v1/user/manage/manual/upload': upload,
  'POST /api/v1/user/manage/manual/{fileId}/delete': remove,
})
