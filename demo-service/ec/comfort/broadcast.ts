import type { MarqueeItem } from '../../../src/core/records/ec/appearance'
import { noteUse, tokensOf } from '../../cloud/tokenLedger'
import type { Call } from '../../core/call'
import { remembered, type Scope } from '../../core/world'
import { FIRST_BROADCAST, welcomeTexts } from '../appearance/looks'
import { currentReading } from './comfortModel'

const CROWDS = ['', '游客很少', '游客不多', '游客适中', '游客较多', '已近满员']

const lastBroadcast = remembered(() => ({ content: FIRST_BROADCAST }))

/** Keeps the rating among the welcome texts. One that the office has rewritten or removed stays as it is. */
export function broadcastComfort(scope: Scope): void {
  const last = lastBroadcast(scope)
  const [text] = welcomeTexts(scope).where(({ content }) => content === last.content)
  const reading = text && currentReading(scope)
  if (!reading) return
  const { comfortScore, levelText, crowdLevel } = reading
  text.content = last.content = `当前舒适度 ${comfortScore} 分，${levelText}，${CROWDS[crowdLevel]}`
}

/** Whoever gets the rating among these texts has used the model. */
export function noteBroadcast({ scope, caller }: Call, items: MarqueeItem[]): void {
  const { content } = lastBroadcast(scope)
  const reading = items.some((item) => item.content === content) && currentReading(scope)
  if (!reading) return
  noteUse(scope, {
    ...{ module: 'COMFORT', scene: '欢迎页播报', engine: 'CACHE', modelName: 'comfort-ridge' },
    tokens: tokensOf(content),
    visitorKey: caller ? `U${caller.userId}` : undefined,
    comfort: { entry: 'H5', score: reading.comfortScore },
  })
}
