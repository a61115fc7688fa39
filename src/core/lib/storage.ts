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

/** What the browser wouldn't store, because its storage is full or switched off, lasts as long as the page. */
const unstored = new Map<string, string>()

/** As after a reload. */
export const forgetUnstored = () => unstored.clear()

export function storageGet(key: string, fallback = ''): string {
  const text = unstored.get(key)
  if (text !== undefined) return text
  try {
    return localStorage.getItem(key) ?? fallback
  } catch {
    return fallback
  }
}

/** Says whether the text will still be there after a reload. */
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

/** A stored list of records; anything else that stands there counts as empty. */
export function storageGetRecords<T extends object>(key: string): T[] {
  const stored = storageGetJson<unknown>(key)
  return Array.isArray(stored) ? stored.filter((one) => one && typeof one === 'object') : []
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
