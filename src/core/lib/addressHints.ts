import { storageGetJson, storageSetJson } from './storage'

const HINTS_KEY = 'tp_addr_hints_v1'
const MOST_HINTS = 200
const LONGEST_HINT = 30

export type HintKind = 'district' | 'town'

const storedHints = () => storageGetJson<Partial<Record<HintKind, unknown>>>(HINTS_KEY) ?? {}

/** The names entered on this machine, the newest first. */
export function addressHints(kind: HintKind): string[] {
  const names = storedHints()[kind]
  return Array.isArray(names) ? names.filter((name) => typeof name === 'string') : []
}

/** Puts a name in front of the remembered ones and returns them all. */
export function rememberHint(kind: HintKind, name: string, known: string[]): string[] {
  if (!name || name.length > LONGEST_HINT) return known
  const names = [name, ...known.filter((other) => other !== name)].slice(0, MOST_HINTS)
  storageSetJson(HINTS_KEY, { ...storedHints(), [kind]: names })
  return names
}
