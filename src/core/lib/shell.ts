/*
 * Access to the shell: the native app in which the terminals and the visitor app can run. Every screen also works in
 * a plain browser. Tests simulate the shell with `testing/shell.ts`.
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
    /** The app may set it only after the page has loaded. */
    __APP_VERSION_CODE__?: number | string
    __APP_LOCATION__?: unknown
  }
  interface WindowEventMap {
    'app:version': CustomEvent<{ name?: string } | null>
    'app:location': CustomEvent<unknown>
  }
}

/** Whether the page runs in the native app. Its storage is checked separately, by `isShellPresent`. */
export const isInShell = (): boolean => navigator.userAgent.includes('VantairApp/')

/** The version for users, like "1.0.0". */
export const shellVersionName = (): string => window.__APP_VERSION_NAME__ || '1.0.0'

/**
 * The version as a whole number that grows with each release; 0 in a browser, or before the app has set it.
 */
export const shellVersionCode = (): number => Number(window.__APP_VERSION_CODE__) || 0

/** Reads a position that the app sends as an object or JSON text. The app sends 0 and 0 while it has none. */
export function positionFrom(value: unknown): Position | undefined {
  try {
    const { lng, lat } = (typeof value === 'string' ? JSON.parse(value) : value) as Position
    const isKnown = Number.isFinite(lng) && Number.isFinite(lat) && (lng !== 0 || lat !== 0)
    return isKnown ? { lng, lat } : undefined
  } catch {
    return undefined
  }
}

/** The device's position; undefined if the app has none. */
export function shellPosition(): Position | undefined {
  try {
    return positionFrom(window.__APP_LOCATION__ ?? window.VantairApp?.getLocation?.())
  } catch {
    return undefined
  }
}

/** Listens to an event of the app. Returns a function that stops listening. */
export function onShellEvent<Name extends 'app:version' | 'app:location'>(
  name: Name,
  listener: (detail: WindowEventMap[Name]['detail']) => void,
): () => void {
  const handle = (event: WindowEventMap[Name]) => listener(event.detail)
  window.addEventListener(name, handle)
  return () => window.removeEventListener(name, handle)
}

/** Whether the app offers its own storage; otherwise local storage is used. */
export const isShellPresent = (): boolean => typeof window.VantairApp?.dbQuery === 'function'

/**
 * Stores texts that must survive a restart, such as offline sales. Reading and writing throw when they fail, so
 * that no money is taken for a sale that isn't stored.
 */
export const machineStore = {
  /** Returns an empty text if nothing is stored. */
  read: (key: string): string =>
    (isShellPresent() ? window.VantairApp!.dbQuery!(key) : localStorage.getItem(key)) ?? '',

  write(key: string, text: string): void {
    if (isShellPresent()) window.VantairApp!.dbUpsert!(key, text)
    else localStorage.setItem(key, text)
  },
}
