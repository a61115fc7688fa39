/*
 * The native app that hosts the terminals and the visitor app, and what stands in for it in a browser:
 * every screen works without it too. `testing/shell.ts` pretends to be one.
 */

export interface Position {
  lng: number
  lat: number
}

interface Bridge {
  dbQuery?(key: string): string | null | undefined
  dbUpsert?(key: string, text: string): void
  getLocation?(): unknown
}

declare global {
  interface Window {
    VantairApp?: Bridge
    __APP_VERSION_NAME__?: string
    /** Comes late: the app may still be starting. */
    __APP_VERSION_CODE__?: number | string
    __APP_LOCATION__?: unknown
  }
  interface WindowEventMap {
    'app:version': CustomEvent<{ name?: string } | null>
    'app:location': CustomEvent<unknown>
  }
}

export const isInShell = (): boolean => navigator.userAgent.includes('VantairApp/')

/** As the app names itself to people. */
export const shellVersionName = (): string => window.__APP_VERSION_NAME__ || '1.0.0'

/** Counts up with every version; 0 as long as the app hasn't said it, and in a browser. */
export const shellVersionCode = (): number => Number(window.__APP_VERSION_CODE__) || 0

/** A position as the app gives it, an object or its JSON text. Both numbers are 0 while it has none. */
export function positionFrom(given: unknown): Position | undefined {
  try {
    const { lng, lat } = (typeof given === 'string' ? JSON.parse(given) : given) as Position
    return Number.isFinite(lng) && Number.isFinite(lat) && (lng || lat) ? { lng, lat } : undefined
  } catch {
    return undefined
  }
}

/** Where the device is, as far as the app knows. */
export function shellPosition(): Position | undefined {
  try {
    return positionFrom(window.__APP_LOCATION__ ?? window.VantairApp?.getLocation?.())
  } catch {
    return undefined
  }
}

/** Listens to the app; gives what ends it. */
export function onShellEvent<Name extends 'app:version' | 'app:location'>(
  name: Name,
  listener: (detail: WindowEventMap[Name]['detail']) => void,
): () => void {
  const heard = (event: WindowEventMap[Name]) => listener(event.detail)
  window.addEventListener(name, heard)
  return () => window.removeEventListener(name, heard)
}

/** Whether the app keeps the machine's texts; else local storage does. */
export const isShellPresent = (): boolean => typeof window.VantairApp?.dbQuery === 'function'

/**
 * Texts that must outlast the page and the app, such as sales without a network. What can't be read or
 * written throws: whoever takes money for it has to know.
 */
export const machineStore = {
  /** Empty when nothing is there. */
  read: (key: string): string =>
    (isShellPresent() ? window.VantairApp!.dbQuery!(key) : localStorage.getItem(key)) ?? '',

  write(key: string, text: string): void {
    if (isShellPresent()) window.VantairApp!.dbUpsert!(key, text)
    else localStorage.setItem(key, text)
  },
}
