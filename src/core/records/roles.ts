import type { Id } from './common'

/** Whose data an account sees; the account's own page and the list of roles each have their words for it. */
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
  /** 1 in use. */
  status: number
  userCount: number
  permCount: number
}

export interface RoleWrite {
  /** 0 for the platform itself. */
  tenantId: number
  code: string
  name: string
  dataScope: DataScope
  remark?: string
}

export interface RoleCreated {
  /** How many points the new role has. */
  granted?: number
  /** Whether they are those of the platform's role with the same code. */
  fromPlatformTemplate?: boolean
}

/** One point of the catalogue, which is a flat list in the order of its tree. */
export interface PermissionNode {
  id: Id
  parentId?: Id | null
  name: string
  code: string
  type: string
}
