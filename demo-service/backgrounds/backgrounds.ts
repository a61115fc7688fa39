/*
 * Serves one background picture for each surface, with its opacity and whether it is enabled. A
 * scope starts with a fixed set of records without a picture, and the calls change the fields of
 * such a record instead of adding or removing one. The picture itself is a stored file that the
 * record points to by `url`, so upload and reset have to delete the old file themselves.
 */
import type { Surface, SurfaceBackground } from '../../src/core/records/backgrounds'
import { allow, guests, type Area } from '../core/access'
import type { Call } from '../core/call'
import { deleteFile, saveFile } from '../core/files'
import { optional, withMessage, integer, yesNo } from '../core/input'
import { asAdded, listOf, recordFrom, recordOf } from '../core/lists'
import { perScope, Table } from '../core/world'

const noBackground = (surface: Surface, surfaceName: string): SurfaceBackground => ({
  surface,
  surfaceName,
  url: '',
  opacity: 100,
  enabled: false,
  originalName: '',
  sizeByte: 0,
})

const surfaces = () => [
  noBackground('admin', '景区管理平台'),
  noBackground('seller', '售票页面'),
  noBackground('kiosk', '自助售票机'),
]

/** A tenant's background pictures, one for each part of the client listed above. */
const backgrounds = perScope(() => new Table<SurfaceBackground>('surface', surfaces(), '没有这个界面'))

const opacity = withMessage('不透明度应在 10 到 100 之间', optional(integer(10, 100), 100))

async function upload(call: Call) {
  const background = recordFrom(backgrounds, call)
  const fields = call.read({ opacity })
  const { url, name, size } = await saveFile(call, ['picture'], { maxMb: 5 })
  // The old file goes only after the input was read and the new file saved, so a refused upload
  // leaves the current picture in place.
  deleteFile(call, background.url)
  return Object.assign(background, { ...fields, url, enabled: true, originalName: name, sizeByte: size })
}

function update(call: Call) {
  const background = recordFrom(backgrounds, call)
  const fields = call.read({ opacity, enabled: yesNo })
  // A surface without a picture stays disabled, even when the request sends `enabled: true`.
  return Object.assign(background, fields, { enabled: fields.enabled && !!background.url })
}

function reset(call: Call) {
  const background = recordFrom(backgrounds, call)
  // Has to come before the assignment below, which clears `url`.
  deleteFile(call, background.url)
  return Object.assign(background, noBackground(background.surface, background.surfaceName))
}

export const backgroundArea: Area = {
  'GET /api/v1/ui/bg/get': guests(recordOf(backgrounds)),
  'GET /api/v1/ui/bg/list': allow('menu:system:ui', listOf(backgrounds, { order: asAdded })),
  ...allow('ui:bg:manage', {
    'POST /api/v1/ui/bg/upload': upload,
    'POST /api/v1/ui/bg/update': update,
    'POST /api/v1/ui/bg/reset': reset,
  }),
}
