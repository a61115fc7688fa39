const KINDS = new Map<string, (detail: string) => string>([
  ['kb', (detail) => `知识库条目 ${detail}`],
  ['faq', (detail) => `内置问答 ${detail}`],
  ['order', (detail) => `订单查询 ${detail}`],
  ['route', () => '导览路线推荐'],
  ['sensitive', (detail) => `敏感词拦截 ${detail}`],
])

/** Where an answer comes from, such as "内置问答 停车"; unknown kinds are shown as they are. */
export function sourceOf(hitKnowledge: string | null | undefined): string {
  const text = hitKnowledge ?? ''
  const [kind = ''] = text.split(':', 1)
  return KINDS.get(kind)?.(text.slice(kind.length + 1)) ?? text
}
