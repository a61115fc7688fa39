/*
 * The ledger of tokens: every answer that a model gives anywhere on the platform has its line here, whoever asked.
 *
 *     noteUse(call, { module: 'ASSISTANT', scene: '游客问答', engine: 'LOCAL', tokens: tokensOf(question, answer) })
 */
import { formatDateTime } from '../../src/core/lib/dates'
import { COMFORT_ENTRY_CHANNELS } from '../../src/core/records/ec/comfort'
import { LLM_ENGINES, LLM_MODULES, type LlmCallLog, type LlmEngine } from '../../src/core/records/llm'
import { createDice, type Dice } from '../core/dice'
import { platformWide, records, scopeOf, type Place, type Scope } from '../core/world'

export const LEDGER_MODULES = { ...LLM_MODULES, ASSISTANT: '智能助手', NEARBY: '周边采集' } as const
export type LedgerModule = keyof typeof LEDGER_MODULES

export interface ModelUse {
  module: LedgerModule
  /** What it was for, in the operator's words: "路线推荐". */
  scene: string
  /** No call leaves the machine: one that would go to the cloud is simulated and costs nothing. */
  engine: LlmEngine
  /** What a cloud model would have taken for it. */
  tokens: number
  /** Who asked; nobody when the platform did by itself. */
  visitorKey?: string
  providerCode?: string
  modelName?: string
  /** Where a visitor read the rating of the park, and what it was. */
  comfort?: { entry: keyof typeof COMFORT_ENTRY_CHANNELS; score: number }
}

export interface KeptUse extends LlmCallLog, Pick<ModelUse, 'comfort'> {
  tenantId: number
  module: LedgerModule
  engine: LlmEngine
}

/** About one for each Chinese character. */
export const tokensOf = (...texts: string[]): number => texts.join('').length

const LATENCY_MS: Record<LlmEngine, number> = { LOCAL: 6, CACHE: 2, CLOUD: 900 }

const lineOf = ({ tokens, ...use }: ModelUse): Omit<KeptUse, 'id' | 'tenantId' | 'createTime'> => ({
  ...use,
  moduleName: LEDGER_MODULES[use.module],
  engineText: LLM_ENGINES[use.engine],
  totalTokens: 0,
  savedTokens: use.engine === 'CLOUD' ? 0 : tokens,
  latencyMs: LATENCY_MS[use.engine] + (tokens % 7),
})

/** Since then no provider has a key, and nothing was answered in the cloud. */
const LAST_KEY_DAYS_AGO = 5

/** Module, what for, the tokens of an ordinary answer, the model of its own. */
const SCENES: Array<[LedgerModule, string, number, string?]> = [
  ['TRIP', '路线推荐', 1800, 'trip-ridge'],
  ['TRIP', '行程改期', 1200, 'trip-ridge'],
  ['COMFORT', '舒适度评级', 420, 'comfort-ridge'],
  ['COMFORT', '客流提示', 360, 'comfort-ridge'],
  ['ASSISTANT', '游客问答', 260],
]

/** Most people look again; some devices have no number. */
const ratingRead = (dice: Dice): Pick<ModelUse, 'visitorKey' | 'comfort'> => ({
  visitorKey: dice.chance(0.85) ? `V${100_000 + dice.below(400)}` : undefined,
  comfort: {
    entry: dice.pick(['H5', 'H5', 'H5', 'H5', 'GUIDE', 'GUIDE', 'MINIAPP', 'APP', 'UNKNOWN']),
    score: 56 + dice.below(34),
  },
})

/** The calls of one day, in their order. The more samples the local models have, the fewer go to the cloud. */
function callsOn(scope: Scope, daysAgo: number): Array<Omit<KeptUse, 'id'>> {
  const dice = createDice(daysAgo + 1)
  const inCloud = daysAgo > LAST_KEY_DAYS_AGO ? daysAgo / 80 : 0
  const times = Array.from({ length: 12 + dice.below(22) }, () => 8 * 3600 + dice.below(12 * 3600)).sort(
    (a, b) => a - b,
  )
  const midnight = new Date(`${scope.day(-daysAgo)}T00:00`).getTime()
  return times
    .map((seconds) => {
      const [module, scene, usual, localModel] = dice.pick(SCENES)
      const tokens = Math.round(usual * (0.7 + dice.below(60) / 100))
      const engine = dice.chance(inCloud) ? 'CLOUD' : dice.chance(0.2) ? 'CACHE' : 'LOCAL'
      return {
        ...lineOf({ module, scene, engine, tokens }),
        ...(engine === 'CLOUD'
          ? { providerCode: 'DOUBAO', modelName: 'doubao-pro-32k', totalTokens: tokens }
          : { modelName: localModel }),
        tenantId: dice.pick([1, 1, 1, 2, 3, 5, 8]),
        ...(module === 'COMFORT' ? ratingRead(dice) : { visitorKey: `V${100_000 + dice.below(900_000)}` }),
        createTime: formatDateTime(midnight + seconds * 1000),
      }
    })
    .filter(({ createTime }) => createTime <= scope.time())
}

const PAST_DAYS = 45

/** The whole platform's uses, the oldest first. */
export const modelUses = platformWide(
  records<KeptUse>('id', (scope) =>
    Array.from({ length: PAST_DAYS }, (_, at) => callsOn(scope, PAST_DAYS - 1 - at)).flat(),
  ),
)

/** Enters an answer of a model into the ledger, in the name of the tenant for which it was given. */
export const noteUse = (place: Place, use: ModelUse): KeptUse => {
  const scope = scopeOf(place)
  return modelUses(scope).add({ ...lineOf(use), tenantId: scope.tenantId, createTime: scope.time() })
}
