import type { MarqueeItem } from '../../../src/core/records/ec/appearance'
import { recordModelUse, tokensOf } from '../../cloud/tokenLedger'
import type { Call } from '../../core/call'
import { perScope, type Scope } from '../../core/world'
import { FIRST_BROADCAST, welcomeTexts } from '../appearance/looks'
import { currentReading } from './comfortModel'

const CROWDS = ['', '游客很少', '游客不多', '游客适中', '游客较多', '已近满员']

const lastBroadcast = perScope(() => ({ content: FIRST_BROADCAST }))

/** Puts the current rating into its welcome text, unless the office has changed or removed that text. */
export function broadcastComfort(scope: Scope): void {
  const last = lastBroadcast(scope)
  const [text] = welcomeTexts(scope).where(({ content }) => content === last.content)
  const reading = text && currentReading(scope)
  if (!reading) return
  const { comfortScore, levelText, crowdLevel } = reading
  text.content = last.content = `当前舒适度 ${comfortScore} 分，${levelText}，${CROWDS[crowdLevel]}`
}

/** Showing a visitor the rating counts as a use of the model. */
export function recordBroadcast({ scope, caller }: Call, items: MarqueeItem[]): void {
  const { content } = lastBroadcast(scope)
  const reading = items.some((item) => item.content === content) && currentReading(scope)
  if (!reading) return
  recordModelUse(scope, {
    module: 'COMFORT',
    scene: '欢迎页播报',
    engine: 'CACHE',
    modelName: 'comfort-ridge',
    tokens: tokensOf(content),
    visitorKey: caller ? `U${caller.userId}` : undefined,
    comfort: { entry: 'H5', score: reading.comfortScore },
  })
}
