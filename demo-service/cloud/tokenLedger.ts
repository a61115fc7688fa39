/*
 * The token ledger. Every response of a model on the platform is recorded here:
 *
 *     recordModelUse(call, { module: 'ASSISTANT', scene: '游客问答', engine: 'LOCAL', tokens: 120 })
 */
import { formatDateTime } from '../../src/core/lib/dates'
import { COMFORT_ENTRY_CHANNELS } from '../../src/core/records/ec/comfort'
import { LLM_ENGINES, LLM_MODULES, type LlmCallLog, type LlmEngine } from '../../src/core/records/llm'
import { createDice, type Dice } from '../core/dice'
import { platformWide, records, scopeOf, type ScopeOrCall, type Scope } from '../core/world'

export const LEDGER_MODULES = { ...LLM_MODULES, ASSISTANT: '智能助手', NEARBY: '周边采集' } as const
export type LedgerModule = keyof typeof LEDGER_MODULES

export interface ModelUse {
  module: LedgerModule
  /** The purpose as the operator reads it, such as "路线推荐". */
  scene: string
  /** Requests to the cloud are simulated and cost nothing. */
  engine: LlmEngine
  /** The number of tokens that a cloud model would have used. */
  tokens: number
  /** The visitor who made the request. Undefined for requests of the platform itself. */
  visitorKey?: string
  providerCode?: string
  modelName?: string
  /** Only for comfort ratings: the channel in which the visitor read it, and the score. */
  comfort?: { entry: keyof typeof COMFORT_ENTRY_CHANNELS; score: number }
}

export interface StoredUse extends LlmCallLog, Pick<ModelUse, 'comfort'> {
  tenantId: number
  module: LedgerModule
  engine: LlmEngine
}

/** An estimate: about one token for each Chinese character. */
export const tokensOf = (...texts: string[]): number => texts.join('').length

const LATENCY_MS: Record<LlmEngine, number> = { LOCAL: 6, CACHE: 2, CLOUD: 900 }

const ledgerEntryOf = ({ tokens, ...use }: ModelUse): Omit<StoredUse, 'id' | 'tenantId' | 'createTime'> => ({
  ...use,
  moduleName: LEDGER_MODULES[use.module],
  engineText: LLM_ENGINES[use.engine],
  totalTokens: 0,
  savedTokens: use.engine === 'CLOUD' ? 0 : tokens,
  latencyMs: LATENCY_MS[use.engine] + (tokens % 7),
})

/** The API keys of all providers ended this many days ago. Later requests were answered without the cloud. */
const LAST_KEY_DAYS_AGO = 5

/** Module, purpose, usual number of tokens, local model. */
const SCENES: Array<[LedgerModule, string, number, string?]> = [
  ['TRIP', '路线推荐', 1800, 'trip-ridge'],
  ['TRIP', '行程改期', 1200, 'trip-ridge'],
  ['COMFORT', '舒适度评级', 420, 'comfort-ridge'],
  ['COMFORT', '客流提示', 360, 'comfort-ridge'],
  ['ASSISTANT', '游客问答', 260],
]

/** The fields of a comfort request. Most visitors appear several times, and some have no key. */
const comfortFields = (dice: Dice): Pick<ModelUse, 'visitorKey' | 'comfort'> => ({
  visitorKey: dice.chance(0.85) ? `V${100_000 + dice.below(400)}` : undefined,
  comfort: {
    entry: dice.pick(['H5', 'H5', 'H5', 'H5', 'GUIDE', 'GUIDE', 'MINIAPP', 'APP', 'UNKNOWN']),
    score: 56 + dice.below(34),
  },
})

function engineFor(dice: Dice, cloudShare: number): LlmEngine {
  if (dice.chance(cloudShare)) return 'CLOUD'
  return dice.chance(0.2) ? 'CACHE' : 'LOCAL'
}

/** Seeded requests of one day, the earliest first. Fewer go to the cloud as the local models get more samples. */
function callsOn(scope: Scope, daysAgo: number): Array<Omit<StoredUse, 'id'>> {
  const dice = createDice(daysAgo + 1)
  const cloudShare = daysAgo > LAST_KEY_DAYS_AGO ? daysAgo / 80 : 0
  const times = Array.from({ length: 12 + dice.below(22) }, () => 8 * 3600 + dice.below(12 * 3600)).sort(
    (a, b) => a - b,
  )
  const midnight = new Date(`${scope.day(-daysAgo)}T00:00`).getTime()
  return times
    .map((seconds) => {
      const [module, scene, usual, localModel] = dice.pick(SCENES)
      const tokens = Math.round(usual * (0.7 + dice.below(60) / 100))
      const engine = engineFor(dice, cloudShare)
      return {
        ...ledgerEntryOf({ module, scene, engine, tokens }),
        ...(engine === 'CLOUD'
          ? { providerCode: 'DOUBAO', modelName: 'doubao-pro-32k', totalTokens: tokens }
          : { modelName: localModel }),
        tenantId: dice.pick([1, 1, 1, 2, 3, 5, 8]),
        ...(module === 'COMFORT' ? comfortFields(dice) : { visitorKey: `V${100_000 + dice.below(900_000)}` }),
        createTime: formatDateTime(midnight + seconds * 1000),
      }
    })
    .filter(({ createTime }) => createTime <= scope.time())
}

const PAST_DAYS = 45

/** All model responses of the platform, the oldest first. */
export const modelUses = platformWide(
  records<StoredUse>('id', (scope) =>
    Array.from({ length: PAST_DAYS }, (_, index) => callsOn(scope, PAST_DAYS - 1 - index)).flat(),
  ),
)

/** Records a model's response for the tenant of the given scope. */
export const recordModelUse = (scopeOrCall: ScopeOrCall, use: ModelUse): StoredUse => {
  const scope = scopeOf(scopeOrCall)
  return modelUses(scope).add({ ...ledgerEntryOf(use), tenantId: scope.tenantId, createTime: scope.time() })
}
