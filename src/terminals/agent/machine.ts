import { isInShell, shellVersionCode } from '@/core/lib/shell'
import type { DeviceStatusReport } from '@/core/records/devices'

const RETRY_MS = 250
const MAX_TRIES = 10

const sleep = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

/** Returns the app's version code, or 0 without one. The app may set it up to 2.5 seconds after the page has started. */
export async function waitForAppVersion(): Promise<number> {
  for (let tries = 0; tries < MAX_TRIES; tries++) {
    if (shellVersionCode() || !isInShell()) break
    await sleep(RETRY_MS)
  }
  return shellVersionCode()
}

const percent = (part = 0, whole = 0) => (whole ? Math.round((part / whole) * 100) : undefined)

/**
 * Returns how much of the page's memory and storage limit is used, in percent. Processor load, temperature and signal
 * strength are not available to a page.
 */
export async function readMachine(): Promise<Pick<DeviceStatusReport, 'memRate' | 'diskRate'>> {
  const { memory } = performance as { memory?: { usedJSHeapSize: number; jsHeapSizeLimit: number } }
  const storage = await navigator.storage?.estimate?.().catch(() => undefined)
  return {
    memRate: percent(memory?.usedJSHeapSize, memory?.jsHeapSizeLimit),
    diskRate: percent(storage?.usage, storage?.quota),
  }
}
