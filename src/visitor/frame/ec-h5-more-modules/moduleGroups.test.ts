import { expect, it } from 'vitest'
import type { HomeModule } from '@/core/records/ec/appearance'
import { groupModules } from './moduleGroups'

it('puts every service into one group, in the order of the list, and leaves empty groups out', () => {
  const keys = ['buddy', 'gift', 'hotel', 'food', 'ticket', 'npc']
  const groups = groupModules(keys.map((moduleKey) => ({ moduleKey }) as HomeModule))
  expect(groups.map(({ title, modules }) => [title, ...modules.map(({ moduleKey }) => moduleKey)])).toEqual([
    ['预约服务', 'hotel', 'ticket'],
    ['吃住购', 'gift', 'food'],
    ['玩乐体验', 'npc'],
    ['更多玩法', 'buddy'],
  ])
})
