import { isInShell, shellVersionCode } from '@/core/lib/shell'
import type { DeviceStatusReport } from '@/core/records/devices'

const LOOK_EVERY_MS = 250
const MOST_LOOKS = 10

const sleep = (ms: number) => new Promise((wake) => setTimeout(wake, ms))

/** The app's version code, which it may say a moment after the page has started; 0 when there is none. */
export async function waitForAppVersion(): Promise<number> {
  for (let look = 0; look < MOST_LOOKS && !shellVersionCode() && isInShell(); look++) {
    await sleep(LOOK_EVERY_MS)
  }
  return shellVersionCode()
}

const percent = (part = 0, whole = 0) => (whole ? Math.round((part / whole) * 100) : undefined)

/**
 * What a page can learn of its machine: how much of the memory and storage granted to it is taken. Neither
 * browser nor app tell the processor's load, the temperature or the signal.
 */
export async function readMachine(): Promise<Pick<DeviceStatusReport, 'memRate' | 'diskRate'>> {
  const { memory } = performance as { memory?: { usedJSHeapSize: number; jsHeapSizeLimit: number } }
  const storage = await navigator.storage?.estimate?.().catch(() => undefined)
  return {
    memRate: percent(memory?.usedJSHeapSize, memory?.jsHeapSizeLimit),
    diskRate: percent(storage?.usage, storage?.quota),
  }
}
