import { newUuid } from './uuid'

/** Local storage keys of the session. The session store also uses "tp_menus" and "tp_tenant". */
export const storageKeys = {
  access: 'tp_access_token',
  refresh: 'tp_refresh_token',
  tenant: 'tp_tenant_id',
  user: 'tp_user',
  terminal: 'tp_terminal',
  lastLogin: 'tp_last_login',
  visitorKey: 'tp_visitor_key',
} as const

/**
 * Texts that could not be stored because the browser's storage is full or disabled. They last until the next
 * reload.
 */
const unstored = new Map<string, string>()

/** For tests: clears what a reload would clear. */
export const clearUnstored = () => unstored.clear()

export function storageGet(key: string, fallback = ''): string {
  const text = unstored.get(key)
  if (text !== undefined) return text
  try {
    return localStorage.getItem(key) ?? fallback
  } catch {
    return fallback
  }
}

/** Returns false if the text will be lost at the next reload. */
export function storageSet(key: string, text: string): boolean {
  try {
    localStorage.setItem(key, text)
    unstored.delete(key)
    return true
  } catch {
    unstored.set(key, text)
    return false
  }
}

export function storageRemove(key: string): void {
  unstored.delete(key)
  try {
    localStorage.removeItem(key)
  } catch {
    // Without access to storage, nothing is stored.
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

/** A stored list of records; empty if something else is stored. */
export function storageGetRecords<T extends object>(key: string): T[] {
  const stored = storageGetJson<unknown>(key)
  return Array.isArray(stored) ? stored.filter((record) => record && typeof record === 'object') : []
}

export function storageSetJson(key: string, value: unknown): boolean {
  return storageSet(key, JSON.stringify(value ?? null))
}

/** Removes the stored tokens, tenant and user. */
export function clearSession(): void {
  for (const key of ['access', 'refresh', 'tenant', 'user'] as const) storageRemove(storageKeys[key])
}

/** Identifies the visitor's browser without an account, also after signing out: "vk" and 24 characters. */
export function getVisitorKey(): string {
  const stored = storageGet(storageKeys.visitorKey)
  if (stored) return stored
  const key = 'vk' + newUuid().replace(/-/g, '').slice(0, 24)
  storageSet(storageKeys.visitorKey, key)
  return key
}
