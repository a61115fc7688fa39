/** A notice of the platform's operator to a tenant. */
export interface TenantNotice {
  noticeId: number
  title: string
  content: string
}

export interface TenantContact {
  name: string
  phone: string
}

export interface PlatformBrand {
  name: string
  shortName?: string
  hasLogo?: boolean
  logoUrl: string
}
