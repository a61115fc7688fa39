import { apiPath, ecHttp, type RequestOptions } from '@/core/http'
import { formOf } from '@/core/http/form'
import { fetchWithProgress, type UploadProgress } from '@/core/http/upload'
import type { Id } from '@/core/records/common'
import type { ImageUploadResult } from '@/core/records/ec/pictures'
import type {
  HomeModule,
  HomeModuleWrite,
  MarqueeItem,
  OfferedSkin,
  Skin,
  SkinSource,
  SkinWrite,
  WelcomeText,
  WelcomeTextType,
  WelcomeTextWrite,
} from '@/core/records/ec/appearance'

export interface SkinUpload {
  name?: string
  remark?: string
  cover: File
  bg?: File | null
}

export const ecModuleApi = {
  list: () => ecHttp.list<HomeModule>('/api/v1/ec/module/list'),
  gridSize: () => ecHttp.get<unknown>('/api/v1/ec/module/grid-size'),
  adminList: () => ecHttp.list<HomeModule>('/api/v1/ec/module/admin/list'),
  save: (body: HomeModuleWrite) => ecHttp.post<unknown>('/api/v1/ec/module/save', body),
  toggle: (id: Id, status: number) => ecHttp.post<unknown>('/api/v1/ec/module/toggle', { id, status }),
  sort: (rows: Array<Pick<HomeModule, 'id' | 'sortOrder'>>) =>
    ecHttp.post<HomeModule[] | null>('/api/v1/ec/module/sort', { rows }),
  remove: (id: Id) => ecHttp.post<unknown>('/api/v1/ec/module/delete', { id }),
}

export const ecWelcomeApi = {
  marquee: () => ecHttp.list<MarqueeItem>('/api/v1/ec/welcome/marquee'),
  adminList: ecHttp.pageOf<WelcomeText, { keyword?: string; textType?: WelcomeTextType }>(
    '/api/v1/ec/welcome/admin/list',
  ),
  save: (body: WelcomeTextWrite & { id?: number }) =>
    ecHttp.post<unknown>('/api/v1/ec/welcome/admin/save', body),
  changeStatus: (id: Id, status: number) =>
    ecHttp.put<unknown>('/api/v1/ec/welcome/admin/status', { id, status }),
  remove: (id: Id) => ecHttp.del<unknown>(apiPath`/api/v1/ec/welcome/admin/${id}`),
}

export const ecSkinApi = {
  list: () => ecHttp.list<OfferedSkin>('/api/v1/ec/skin/list'),
  apply: (code: string) => ecHttp.put<void>('/api/v1/ec/skin/apply', { code }, { isBackground: true }),
  adminList: ecHttp.pageOf<Skin, { keyword?: string; skinSource?: SkinSource }>('/api/v1/ec/skin/admin/list'),
  upload: ({ name, remark, cover, bg }: SkinUpload, onProgress?: UploadProgress) =>
    ecHttp.post<{ tip?: string } | null>(
      '/api/v1/ec/skin/admin/upload',
      formOf({ name, remark, cover, bg }),
      {
        fetch: onProgress && fetchWithProgress(onProgress),
      },
    ),
  update: (id: Id, body: SkinWrite) => ecHttp.put<unknown>(apiPath`/api/v1/ec/skin/admin/${id}`, body),
  toggleCEnd: (id: Id, enabled: number) =>
    ecHttp.put<unknown>('/api/v1/ec/skin/admin/toggle-c-end', { id, enabled }),
  remove: (id: Id) => ecHttp.del<unknown>(apiPath`/api/v1/ec/skin/admin/${id}`),
  uploadImage: (file: File, bizType = 'ec-product', options?: RequestOptions) =>
    ecHttp.post<ImageUploadResult>('/api/v1/ec/image/upload', formOf({ file, bizType }), {
      timeout: 60_000,
      ...options,
    }),
  fitImage: (file: File, width: number, height: number, fit: string, bizType = 'ec-product') =>
    ecHttp.post<unknown>('/api/v1/ec/image/fit', formOf({ file, bizType, width, height, fit })),
}
