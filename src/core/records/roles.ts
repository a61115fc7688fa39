import type { Id } from './common'

/** Which data an account can see. The account page and the list of roles have different labels for it. */
export const DATA_SCOPES = {
  1: { ofAccount: '仅本人数据', ofRole: '仅本人' },
  2: { ofAccount: '本售票点数据', ofRole: '本班组' },
  3: { ofAccount: '本景区数据', ofRole: '本售票点' },
  4: { ofAccount: '全部数据', ofRole: '全景区' },
} as const
export type DataScope = keyof typeof DATA_SCOPES

export interface RoleRecord {
  roleId: Id
  name: string
  code: string
  tenantName?: string
  dataScope?: DataScope | null
  /** 1 enabled; any other value disabled. */
  status: number
  userCount: number
  permCount: number
}

export interface RoleWrite {
  /** 0 for a role of the platform itself. */
  tenantId: number
  code: string
  name: string
  dataScope: DataScope
  remark?: string
}

export interface RoleCreated {
  /** Number of permissions of the new role. */
  granted?: number
  /** True if they were copied from the platform's role with the same code. */
  fromPlatformTemplate?: boolean
}

/** A permission. The service sends them as a flat list, in the order of the tree. */
export interface PermissionNode {
  id: Id
  /** 0 or missing at the top level. */
  parentId?: Id | null
  name: string
  code: string
  /** "menu", "button" or "data". */
  type: string
}
