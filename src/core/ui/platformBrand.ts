import { inject, provide, ref, type Ref } from 'vue'
import type { PlatformBrand } from '@/core/records/tenants'

const KEY = 'tpPlatformBrand'

/** The management frame offers the platform's brand to its screens; a new value shows in the frame at once. */
export function providePlatformBrand(): Ref<PlatformBrand> {
  const brand = ref<PlatformBrand>({ logoUrl: '', name: '' })
  provide(KEY, brand)
  return brand
}

/** Undefined outside the management frame. */
export const usePlatformBrand = () => inject<Ref<PlatformBrand> | undefined>(KEY, undefined)
