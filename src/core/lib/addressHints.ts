import { storageGetJson, storageSetJson } from './storage'

const HINTS_KEY = 'tp_addr_hints_v1'
const MAX_HINTS = 200
const MAX_LENGTH = 30

export type HintKind = 'district' | 'town'

const storedHints = () => storageGetJson<Partial<Record<HintKind, unknown>>>(HINTS_KEY) ?? {}

/** District or town names that were entered on this machine, newest first. */
export function addressHints(kind: HintKind): string[] {
  const names = storedHints()[kind]
  return Array.isArray(names) ? names.filter((name) => typeof name === 'string') : []
}

/** Adds a name to the front of the stored ones and returns the new list. */
export function rememberHint(kind: HintKind, name: string, storedNames: string[]): string[] {
  if (!name || name.length > MAX_LENGTH) return storedNames
  const names = [name, ...storedNames.filter((other) => other !== name)].slice(0, MAX_HINTS)
  storageSetJson(HINTS_KEY, { ...storedHints(), [kind]: names })
  return names
}
