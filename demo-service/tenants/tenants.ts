/*
 * Answers the calls for the operator's notices and for the platform's brand. Notices are read from
 * the caller's own scope and carry the ids of their readers, while the brand is one object shared
 * by the whole platform and changed in place.
 */
import type { PlatformBrand } from '../../src/core/records/tenants'
import { allow, guests, type Area } from '../core/access'
import type { Call } from '../core/call'
import { deleteFile, saveFile } from '../core/files'
import { listOf } from '../core/lists'
import { platformWide, perScope } from '../core/world'
import { OFFICE_ROLES, tenantNotices } from './tenantBook'

const platformBrand = platformWide(
  perScope((): PlatformBrand => ({
    name: '岚峰游途智慧景区线上线下一体化票务系统',
    shortName: '岚峰游途',
    hasLogo: false,
    logoUrl: '',
  })),
)

async function uploadLogo(call: Call) {
  // The new file is saved first, so a refused upload leaves the old logo in place.
  const { url } = await saveFile(call, ['picture'], { maxMb: 5 })
  return changeLogo(call, url)
}

function changeLogo(call: Call, logoUrl: string): PlatformBrand {
  const brand = platformBrand(call)
  // Must run before the assignment, which overwrites the old address. An empty `logoUrl` resets
  // the brand to having no logo.
  deleteFile(call, brand.logoUrl)
  return Object.assign(brand, { hasLogo: !!logoUrl, logoUrl })
}

export const tenantArea: Area = {
  ...allow(OFFICE_ROLES, {
    'GET /api/v1/tenant/notice/pending': listOf(tenantNotices, {
      only: ({ readBy }, { user }) => !readBy.includes(user.userId),
    }),
    'POST /api/v1/tenant/notice/read-all': ({ scope, user }) => {
      for (const { readBy } of tenantNotices(scope).all()) readBy.push(user.userId)
    },
  }),
  'GET /api/v1/platform/brand': guests(platformBrand),
  ...allow('PLATFORM_ADMIN', {
    'POST /api/v1/platform/logo': uploadLogo,
    'POST /api/v1/platform/logo/reset': (call) => changeLogo(call, ''),
  }),
}
