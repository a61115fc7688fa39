import type { Surface, SurfaceBackground } from '../../src/core/records/backgrounds'
import { allow, guests, type Area } from '../core/access'
import type { Call } from '../core/call'
import { dropFile, keepFile } from '../core/files'
import { optional, saying, whole, yesNo } from '../core/input'
import { asAdded, listOf, named, recordOf } from '../core/kept'
import { remembered, Table } from '../core/world'

const plain = (surface: Surface, surfaceName: string): SurfaceBackground => ({
  surface,
  surfaceName,
  url: '',
  opacity: 100,
  enabled: false,
  originalName: '',
  sizeByte: 0,
})

const surfaces = () => [
  plain('admin', '景区管理平台'),
  plain('seller', '售票页面'),
  plain('kiosk', '自助售票机'),
]

/** The pictures that a tenant has put behind its surfaces; every tenant has the same surfaces. */
const backgrounds = remembered(() => new Table<SurfaceBackground>('surface', surfaces(), '没有这个界面'))

const opacity = saying('不透明度应在 10 到 100 之间', optional(whole(10, 100), 100))

async function upload(call: Call) {
  const background = named(backgrounds, call)
  const given = call.read({ opacity })
  const { url, name, size } = await keepFile(call, ['picture'], { most: 5 })
  dropFile(call, background.url)
  return Object.assign(background, { ...given, url, enabled: true, originalName: name, sizeByte: size })
}

function update(call: Call) {
  const background = named(backgrounds, call)
  const given = call.read({ opacity, enabled: yesNo })
  return Object.assign(background, given, { enabled: given.enabled && !!background.url })
}

function reset(call: Call) {
  const background = named(backgrounds, call)
  dropFile(call, background.url)
  return Object.assign(background, plain(background.surface, background.surfaceName))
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
