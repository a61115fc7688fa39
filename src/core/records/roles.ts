import type { DataScope } from './accounts'
import type { Id } from './common'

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
