/*
 * Sorts modules into titled groups for display by looking up their keys in a fixed table. Modules
 * with unknown keys go to a last group of their own.
 */
import type { HomeModule } from '@/core/records/ec/appearance'

/** Group titles with the keys of their modules. A module in two groups appears only in the first. */
const MODULE_GROUPS: ReadonlyArray<[title: string, keys: string[]]> = [
  ['预约服务', ['ticket', 'guide', 'show', 'transit', 'hotel', 'hanfu']],
  ['吃住购', ['food', 'handicraft', 'gift', 'hotel']],
  ['玩乐体验', ['camp', 'script', 'npc', 'fishing', 'cruise', 'farm']],
  ['周边游玩', ['route', 'red', 'park', 'museum', 'stadium']],
]
const OTHERS = '更多玩法'

export interface ModuleGroup {
  title: string
  modules: HomeModule[]
}

export function groupModules(modules: HomeModule[]): ModuleGroup[] {
  // A map keeps its insertion order, so the groups follow the table, with the others last,
  // whatever order the modules come in.
  const groups = new Map<string, HomeModule[]>(
    [...MODULE_GROUPS.map(([title]) => title), OTHERS].map((title) => [title, []]),
  )
  for (const module of modules) {
    // `find` stops at the first match, so "hotel" lands in "预约服务" and not in "吃住购".
    const group = MODULE_GROUPS.find(([, keys]) => keys.includes(module.moduleKey))
    groups.get(group?.[0] ?? OTHERS)!.push(module)
  }
  return [...groups]
    .filter(([, members]) => members.length)
    .map(([title, members]) => ({ title, modules: members }))
}
