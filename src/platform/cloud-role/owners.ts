/** Owner of roles: a tenant or the platform itself. */
export interface Owner {
  value: number
  label: string
}

export const PLATFORM: Owner = { value: 0, label: '平台（云端）' }
