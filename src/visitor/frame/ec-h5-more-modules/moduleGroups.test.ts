/*
 * Checks the grouping with one module per special case: "hotel" is listed in two groups, "buddy"
 * in none, and no key belongs to "周边游玩", which is therefore missing from the result.
 */
import { expect, it } from 'vitest'
import type { HomeModule } from '@/core/records/ec/appearance'
import { groupModules } from './moduleGroups'

it('groupModules puts each module into one group, keeps the order, and leaves out empty groups', () => {
  const keys = ['buddy', 'gift', 'hotel', 'food', 'ticket', 'npc']
  const groups = groupModules(keys.map((moduleKey) => ({ moduleKey }) as HomeModule))
  expect(groups.map(({ title, modules }) => [title, ...modules.map(({ moduleKey }) => moduleKey)])).toEqual([
    ['预约服务', 'hotel', 'ticket'],
    ['吃住购', 'gift', 'food'],
    ['玩乐体验', 'npc'],
    ['更多玩法', 'buddy'],
  ])
})
