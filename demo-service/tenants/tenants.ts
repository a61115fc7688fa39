import type { PlatformBrand } from '../../src/core/records/tenants'
import { allow, guests, type Area } from '../core/access'
import type { Call } from '../core/call'
import { dropFile, keepFile } from '../core/files'
import { listOf } from '../core/kept'
import { platformWide, remembered } from '../core/world'
import { tenantNotices } from './tenantBook'

const platformBrand = platformWide(
  remembered((): PlatformBrand => ({
    name: '岚峰游途智慧景区线上线下一体化票务系统',
    shortName: '岚峰游途',
    hasLogo: false,
    logoUrl: '',
  })),
)

async function uploadLogo(call: Call) {
  const { url } = await keepFile(call, ['picture'], { most: 5 })
  return changeLogo(call, url)
}

function changeLogo(call: Call, logoUrl: string): PlatformBrand {
  const brand = platformBrand(call)
  dropFile(call, brand.logoUrl)
  return Object.assign(brand, { hasLogo: !!logoUrl, logoUrl })
}

export const tenantArea: Area = {
  // The tenant's notices are its own staff's.
  ...allow(['SCENIC_ADMIN', 'FINANCE', 'LEADER', 'AGENCY'], {
    'GET /api/v1/tenant/notice/pending': listOf(tenantNotices, { only: ({ read }) => !read }),
    'POST /api/v1/tenant/notice/read-all': ({ scope }) => {
      for (const notice of tenantNotices(scope).all()) notice.read = true
    },
  }),
  'GET /api/v1/platform/brand': guests(platformBrand),
  ...allow('PLATFORM_ADMIN', {
    'POST /api/v1/platform/logo': uploadLogo,
    'POST /api/v1/platform/logo/reset': (call) => changeLogo(call, ''),
  }),
}
