import type { Surface, SurfaceBackground } from '../../src/core/records/backgrounds'
import type { Area } from '../core/call'
import { keepFile } from '../core/files'
import { oneOf } from '../core/kept'
import { refuse } from '../core/refusal'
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
  plain('admin', '管理后台'),
  plain('seller', 'PC 售票工作台'),
  plain('kiosk', '自助售取票机'),
]

/** The pictures that a tenant has put behind its surfaces; every tenant has the same surfaces. */
const backgrounds = remembered(() => new Table<SurfaceBackground>('surface', surfaces(), '没有这个界面'))

const opacityFrom = (text: unknown): number => {
  const opacity = Number(text ?? 100)
  return opacity >= 10 && opacity <= 100 ? Math.round(opacity) : refuse('不透明度应在 10 到 100 之间')
}

export const backgroundArea: Area = {
  'GET /api/v1/ui/bg/get': oneOf(backgrounds, 'surface'),

  'GET /api/v1/ui/bg/list': ({ scope }) => backgrounds(scope).all(),

  'POST /api/v1/ui/bg/upload': async (call) => {
    const table = backgrounds(call.scope)
    const { surface } = table.get(call.form.get('surface'))
    const opacity = opacityFrom(call.form.get('opacity'))
    const { url, name, size } = await keepFile(call, ['picture'])
    return table.change(surface, { url, opacity, enabled: true, originalName: name, sizeByte: size })
  },

  'POST /api/v1/ui/bg/update': ({ scope, query }) => {
    const { surface, url } = backgrounds(scope).get(query.surface)
    const enabled = query.enabled === 'true' && !!url
    return backgrounds(scope).change(surface, { opacity: opacityFrom(query.opacity), enabled })
  },

  'POST /api/v1/ui/bg/reset': ({ scope, query }) => {
    const { surface, surfaceName } = backgrounds(scope).get(query.surface)
    return backgrounds(scope).change(surface, plain(surface, surfaceName))
  },
}
