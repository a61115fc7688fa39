import { newUuid } from './uuid'

/** What the session keeps on this machine. The session store adds "tp_menus" and "tp_tenant". */
export const storageKeys = {
  access: 'tp_access_token',
  refresh: 'tp_refresh_token',
  tenant: 'tp_tenant_id',
  user: 'tp_user',
  terminal: 'tp_terminal',
  lastLogin: 'tp_last_login',
  visitorKey: 'tp_visitor_key',
} as const

export function storageGet(key: string, fallback = ''): string {
  try {
    return localStorage.getItem(key) ?? fallback
  } catch {
    return fallback
  }
}

/** Says whether the text was kept: storage can be full, or switched off by the browser. */
export function storageSet(key: string, text: string): boolean {
  try {
    localStorage.setItem(key, text)
    return true
  } catch {
    return false
  }
}

export function storageRemove(key: string): void {
  try {
    localStorage.removeItem(key)
  } catch {
    // Nothing is stored where storage can't be used.
  }
}

export function storageGetJson<T>(key: string, fallback: T): T
export function storageGetJson<T>(key: string): T | null
export function storageGetJson<T>(key: string, fallback: T | null = null): T | null {
  const text = storageGet(key)
  if (!text) return fallback
  try {
    return JSON.parse(text) as T
  } catch {
    return fallback
  }
}

export function storageSetJson(key: string, value: unknown): boolean {
  return storageSet(key, JSON.stringify(value ?? null))
}

/** What one sign-in has left on this machine. */
export function forgetSession(): void {
  for (const key of ['access', 'refresh', 'tenant', 'user'] as const) storageRemove(storageKeys[key])
}

/** Names this visitor across visits without an account; survives signing out. */
export function getVisitorKey(): string {
  const stored = storageGet(storageKeys.visitorKey)
  if (stored) return stored
  const key = 'vk' + newUuid().replace(/-/g, '').slice(0, 24)
  storageSet(storageKeys.visitorKey, key)
  return key
}
