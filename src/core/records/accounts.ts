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
  /** A kiosk signs in with this role by itself. */
  KIOSK: { label: '自助售取票机', home: '/kiosk' },
} as const

export type RoleCode = keyof typeof ROLES
export const ROLE_CODES = Object.keys(ROLES) as RoleCode[]

const VISITOR = { label: '访客', home: '/ec/h5/home' }

/** Labels by role code; undefined for any other role. */
export const roleLabels: Readonly<Record<string, string | undefined>> = Object.fromEntries(
  ROLE_CODES.map((code) => [code, ROLES[code].label]),
)
/** Redirects to the first page that the user may open. */
export const START_PATH = '/start'

export const roleLabel = ({ roleCode, roleName }: Partial<SessionUser> = {}): string =>
  fromTable(ROLES, roleCode)?.label ?? (roleName || VISITOR.label)

/**
 * Roles that the operator created have no home page: their users start at `START_PATH`. Users without any
 * permission are visitors.
 */
export const homePathOf = ({ roleCode, permissions }: Partial<SessionUser> = {}): string =>
  fromTable(ROLES, roleCode)?.home ?? (permissions?.length ? START_PATH : VISITOR.home)

export interface SessionUser {
  userId: number
  username: string
  realName?: string
  /** One of `ROLE_CODES`, or another code for visitors and for roles that the operator created. */
  roleCode?: string
  /** Some services send `roleCode` under this name. */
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

/** The roles that the signed-in user may give to accounts. */
export interface AssignableRoles {
  /**
   * True for the platform operator, who creates the administrators of each park. These create the park's
   * staff.
   */
  isPlatform?: boolean
  roles?: AssignableRole[]
  /** Text about allowed passwords; replaces the client's own. */
  passwordRule?: string
  /** The user's own park. */
  tenantId?: Id
  tenantName?: string
}

export interface StaffAccount {
  userId: number
  username: string
  realName?: string
  phoneMask?: string
  /** Like "售票员". The list has no role codes. */
  roleName: string
  /** Only for accounts of a travel agency. */
  agencyId?: Id
  /** 1 enabled; any other value disabled. */
  status: number
  statusDesc?: string
  pwdExpireDate?: string
  /** Missing before the first sign-in. */
  lastLoginTime?: string
}

export interface StaffAccountWrite extends AccountWrite {
  /** Only sent by the platform operator, who chooses the park. */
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
  /** Missing for accounts without a park, such as the operator's. */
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

/**
 * Creates an account, or changes the one with `userId`. That keeps its user name, password and phone number if they
 * are left out.
 */
export interface AccountWrite {
  userId?: number
  username?: string
  password?: string
  phone?: string
  realName?: string
  /** 1 enabled, 0 disabled. */
  status: number
}
