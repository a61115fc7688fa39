/*
 * Checks the labels of answer sources, known and unknown.
 */
import { expect, it } from 'vitest'
import { sourceOf } from './hitSource'

// Only the first colon separates, kinds are case-sensitive, and inherited names such as
// "constructor" don't match.
it.each([
  ['kb:开放时间: 8:00', '知识库条目 开放时间: 8:00'],
  ['faq:停车', '内置问答 停车'],
  ['order:EC1', '订单查询 EC1'],
  ['route:亲子线', '导览路线推荐'],
  ['sensitive:代购', '敏感词拦截 代购'],
  ['KB:1', 'KB:1'],
  ['constructor', 'constructor'],
  ['', ''],
  [undefined, ''],
])('sourceOf shows %s as "%s"', (hit, label) => {
  expect(sourceOf(hit)).toBe(label)
})
