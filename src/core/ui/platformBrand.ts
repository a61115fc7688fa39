import { inject, provide, ref, type Ref } from 'vue'
import type { PlatformBrand } from '@/core/records/tenants'

const KEY = 'tpPlatformBrand'

/** Shares the platform's name and logo between the frame of the consoles and the screen that can change them. */
export function providePlatformBrand(): Ref<PlatformBrand> {
  const brand = ref<PlatformBrand>({ logoUrl: '', name: '' })
  provide(KEY, brand)
  return brand
}

/** Undefined outside of that frame. */
export const usePlatformBrand = () => inject<Ref<PlatformBrand> | undefined>(KEY, undefined)
