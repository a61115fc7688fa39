import { fromTable, type Id } from './common'
import type { DataScope } from './roles'

export const ROLES = {
  PLATFORM_ADMIN: { label: '平台运营', home: '/cloud/ops' },
  SCENIC_ADMIN: { label: '景区管理员', home: '/admin/dashboard' },
  FINANCE: { label: '财务', home: '/admin/report' },
  LEADER: { label: '班长', home: '/cockpit' },
  SELLER: { label: '售票员', home: '/seller' },
  INSPECTOR: { label: '检票员', home: '/gate' },
  MERCHANT: { label: '商家', home: '/ec/merchant/dashboard' },
  AGENCY: { label: '旅行社', home: '/agency/team' },
  MAINTAINER: { label: '检修员', home: '/repair' },
  /** A machine's own account, which may do what its screen does. */
  KIOSK: { label: '自助售取票机', home: '/kiosk' },
} as const

export type RoleCode = keyof typeof ROLES
export const ROLE_CODES = Object.keys(ROLES) as RoleCode[]

const VISITOR = { label: '访客', home: '/ec/h5/home' }

/** The labels of the known roles; an unknown code has none. */
export const roleLabels: Readonly<Record<string, string | undefined>> = Object.fromEntries(
  ROLE_CODES.map((code) => [code, ROLES[code].label]),
)
/** Opens the first page that the user's rights open. */
export const START_PATH = '/start'

export const roleLabel = ({ roleCode, roleName }: Partial<SessionUser> = {}): string =>
  fromTable(ROLES, roleCode)?.label ?? (roleName || VISITOR.label)

/** A role that the operator made has no home of its own, but whoever has rights is no visitor. */
export const homePathOf = ({ roleCode, permissions }: Partial<SessionUser> = {}): string =>
  fromTable(ROLES, roleCode)?.home ?? (permissions?.length ? START_PATH : VISITOR.home)

export interface SessionUser {
  userId: number
  username: string
  realName?: string
  /** One of `ROLE_CODES`, the code of a role made by the operator, or a visitor's. */
  roleCode?: string
  /** Some services send the code under this name. */
  role?: string
  roleName?: string
  permissions?: string[]
  dataScope?: DataScope
  phone?: string
}

export interface AssignableRole {
  roleCode: string
  roleName: string
  desc?: string
}

/** What the signed-in user may give to others. */
export interface AssignableRoles {
  /** The operator opens the administrators of each park, these their staff. */
  isPlatform?: boolean
  roles?: AssignableRole[]
  /** Replaces the client's own words for the rule. */
  passwordRule?: string
  tenantId?: Id
  tenantName?: string
}

export interface StaffAccount {
  userId: number
  username: string
  realName?: string
  phoneMask?: string
  /** A row doesn't bring the role's code. */
  roleName: string
  agencyId?: Id
  /** 1 in use. */
  status: number
  statusDesc?: string
  pwdExpireDate?: string
  lastLoginTime?: string
}

export interface StaffAccountWrite extends AccountWrite {
  /** Only from the operator, who chooses the park. */
  tenantId?: string
  roleCode: string
  agencyId?: string
}

export interface OperationManual {
  fileId: Id
  fileName: string
  sizeText?: string
  createTime?: string
  url?: string
}

export interface SessionTenant {
  tenantId: number
  tenantName?: string
  tenantCode?: string
  expireDate?: string
}

export interface LoginResult {
  token: string
  refreshToken?: string
  user: SessionUser
  tenant?: SessionTenant | null
  menus?: unknown[]
}

export interface PasswordLogin {
  username: string
  password: string
  tenantCode?: string
  terminal?: string
}

export interface SmsLogin {
  phone: string
  smsCode: string
  terminal?: string
}

export interface PasswordRecovery {
  phone: string
  smsCode: string
  newPassword: string
}

/** An account that somebody makes for somebody else. Of one that is there, what isn't sent stays as it is. */
export interface AccountWrite {
  userId?: number
  username?: string
  password?: string
  phone?: string
  realName?: string
  status: number
}
