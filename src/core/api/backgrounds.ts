import { http } from '@/core/http'
import { formOf } from '@/core/http/form'
import type { Surface, SurfaceBackground } from '@/core/records/backgrounds'

export const uiBackgroundApi = {
  upload: (surface: string, file: File, opacity?: number) =>
    http.post<unknown>('/api/v1/ui/bg/upload', formOf({ file, surface, opacity })),
  get: (surface: Surface) => http.get<SurfaceBackground | null>('/api/v1/ui/bg/get', { surface }),
  list: () => http.list<SurfaceBackground>('/api/v1/ui/bg/list'),
  update: (surface: string, opacity: number, enabled: boolean) =>
    http.post<unknown>('/api/v1/ui/bg/update', undefined, { params: { surface, opacity, enabled } }),
  reset: (surface: string) => http.post<unknown>('/api/v1/ui/bg/reset', undefined, { params: { surface } }),
}
