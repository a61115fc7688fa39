import type { RouteLocationRaw } from 'vue-router'
import { safeLink } from '@/core/lib/link'
import type { HomeModule } from '@/core/records/ec/appearance'

/** A module of the home page. The built-in ones lack most fields of the service's list. */
export type ServiceModule = Pick<HomeModule, 'moduleKey' | 'moduleName'> & Partial<HomeModule>

/** What a module opens: a page of this app, an external address, or only a notice. */
export type Destination = { page: RouteLocationRaw } | { outside: string } | { notice: string }

const NOT_OPEN: Destination = { notice: '该服务即将开放，敬请期待' }

export function destinationOf(module: ServiceModule): Destination {
  const { moduleName, jumpTarget } = module
  // Data could contain any scheme, such as "javascript:". Only web addresses and own paths are allowed.
  const link = safeLink(jumpTarget)
  switch (module.jumpType?.toUpperCase()) {
    case 'PAGE':
      return link?.startsWith('/') ? { page: link } : NOT_OPEN
    case 'CATEGORY': {
      const code = module.categoryCode || jumpTarget
      if (!code) return { notice: '该服务暂未配置分类' }
      return { page: { path: '/ec/h5/product-list', query: { code, name: moduleName } } }
    }
    case 'URL':
      if (!link) return NOT_OPEN
      return link.startsWith('/') ? { page: link } : { outside: link }
    default:
      return NOT_OPEN
  }
}
