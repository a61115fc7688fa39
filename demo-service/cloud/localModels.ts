/*
 * The platform's small local models, simulated: a fixed formula computes the score. A training only adds a version,
 * whose error falls with the number of samples. The cloud provider that labels the samples is simulated, too.
 */
import { LLM_MODULES, type LlmModule, type LocalModel } from '../../src/core/records/llm'
import type { Call } from '../core/call'
import { oneOf, integer } from '../core/input'
import { refuse } from '../core/refusal'
import { platformWide, records, scopeOf, type ScopeOrCall, type Scope } from '../core/world'
import { firstProvider } from './llmProviders'
import { modelUses, recordModelUse } from './tokenLedger'

const MIN_TRAIN_SAMPLES = 20
const DISTILL_TOKENS = 380

interface Subject {
  code: string
  /** The weight of each input. */
  features: Record<string, number>
  offset: number
  /** The largest input value in the samples. Requests with larger values go to the cloud. */
  top: number
  /** The number of samples at each seeded training. Only those of the first one didn't come from a cloud provider. */
  past: number[]
  /** Samples that were added since the last training. */
  waiting: number
  /** The lowest score of each level, its name and the advice that goes with it. */
  levels: Array<[from: number, level: string, advice: string]>
}

export const SUBJECTS: Record<LlmModule, Subject> = {
  TRIP: {
    code: 'trip-ridge',
    features: {
      weather_score: 22,
      traffic_score: 16,
      heat_score: 9,
      sentiment_score: 12,
      preference_score: 20,
      consume_score: 8,
    },
    offset: 8,
    top: 1,
    past: [36, 60, 88],
    waiting: 12,
    levels: [
      [75, '推荐', '可按原计划出行，提前预约热门项目。'],
      [50, '可行', '建议避开周末高峰，预留路上时间。'],
      [0, '不建议', '建议改期，或换成短途与室内项目。'],
    ],
  },
  COMFORT: {
    code: 'comfort-ridge',
    features: { load: -45, heat: -8, weather: 30, rain: -15 },
    offset: 68,
    top: 1.5,
    past: [40, 72],
    waiting: 24,
    levels: [
      [75, '舒适', '适合入园，无需分流。'],
      [50, '一般', '建议引导游客前往人少的景点。'],
      [0, '拥挤', '建议限流，并在入口提示等候时间。'],
    ],
  },
}

/** The model's score for these inputs, from 0 to 100. */
export function scoreFor(module: LlmModule, inputs: Record<string, number>): number {
  const { features, offset } = SUBJECTS[module]
  const sum = Object.entries(features).reduce(
    (points, [key, weight]) => points + weight * inputs[key]!,
    offset,
  )
  return Math.round(Math.min(100, Math.max(0, sum)) * 10) / 10
}

/** The quality after a training with this many samples: mean errors in points of the score, and R². */
export function qualityAfter(samples: number) {
  const unsure = 6 / samples
  const rounded = (value: number) => Math.round(value * 1000) / 1000
  return {
    looMae: rounded(1.5 * (1 + unsure)),
    mae: rounded(1.5 / (1 + unsure)),
    r2: rounded(0.96 / (1 + unsure)),
  }
}

interface StoredModel {
  module: LlmModule
  sampleCount: number
  /** Requests that aren't used as samples yet. `distill` uses them first. */
  newRequests: number
  /** The newest first. */
  versions: Array<ReturnType<typeof versionOf>>
}

const versionOf = (number: number, sampleCount: number, lastTrainTime: string) => ({
  version: `v${number}`,
  sampleCount,
  ...qualityAfter(sampleCount),
  lastTrainTime,
})

function firstModel(scope: Scope, module: LlmModule): StoredModel {
  const { past, waiting } = SUBJECTS[module]
  const versions = past.map((count, index) =>
    versionOf(index + 1, count, `${scope.day(-9 * (past.length - index))} 03:00:00`),
  )
  return { module, sampleCount: past.at(-1)! + waiting, newRequests: 0, versions: versions.reverse() }
}

export const localModels = platformWide(
  records<StoredModel>('module', (scope) =>
    (Object.keys(LLM_MODULES) as LlmModule[]).map((module) => firstModel(scope, module)),
  ),
)

const pendingOf = ({ sampleCount, versions }: StoredModel) => sampleCount - versions[0]!.sampleCount

function modelView(model: StoredModel, servedToday: number): LocalModel {
  const { module, sampleCount, versions } = model
  const { code, features, past } = SUBJECTS[module]
  const pendingSamples = pendingOf(model)
  return {
    ...versions[0]!,
    module,
    moduleName: LLM_MODULES[module],
    modelCode: code,
    algo: 'RIDGE_CLOSED_FORM',
    featureCount: Object.keys(features).length,
    deployed: true,
    deployText: '已部署在平台本地，作答不消耗 token',
    status: '服务中',
    accuracy: `${(100 - 4 * versions[0]!.looMae).toFixed(1)}%`,
    sampleCount,
    distillCount: sampleCount - past[0]!,
    servedToday,
    weights: Object.entries(features).map(([key, weight]) => ({ key, weight })),
    trainable: pendingSamples >= MIN_TRAIN_SAMPLES,
    pendingSamples,
    minTrainSamples: MIN_TRAIN_SAMPLES,
    versions: versions.map((version, index) => ({ ...version, isCurrent: index ? 0 : 1 })),
  }
}

export function listModels(scopeOrCall: ScopeOrCall): LocalModel[] {
  const today = scopeOf(scopeOrCall).day()
  // Trainings are recorded as well, but save no tokens.
  const served = modelUses(scopeOrCall).where(
    ({ engine, savedTokens, createTime }) =>
      engine === 'LOCAL' && savedTokens > 0 && createTime.startsWith(today),
  )
  return localModels(scopeOrCall)
    .all()
    .map((model) => modelView(model, served.filter(({ module }) => module === model.module).length))
}

export const moduleCode = oneOf<LlmModule>(LLM_MODULES)

export function distill(call: Call) {
  const { module, count } = call.read({ module: moduleCode, count: integer(1, 40) })
  const { providerCode, modelName } = firstProvider(call)
  const model = localModels(call).get(module)
  const fromUserData = Math.min(model.newRequests, count)
  model.newRequests -= fromUserData
  model.sampleCount += count
  recordModelUse(call.scope.world.platform, {
    module,
    scene: '样本投喂',
    engine: 'CLOUD',
    tokens: count * DISTILL_TOKENS,
    providerCode,
    modelName,
  })
  return { created: count, fromUserData, fromTemplate: count - fromUserData, simulated: true, tokens: 0 }
}

export function train(call: Call) {
  const model = localModels(call).get(call.read({ module: moduleCode }).module)
  if (pendingOf(model) < MIN_TRAIN_SAMPLES) refuse(`新样本不足 ${MIN_TRAIN_SAMPLES} 条，请先投喂`)
  const { module, sampleCount, versions } = model
  const trained = versionOf(versions.length + 1, sampleCount, call.scope.time())
  const prevVersion = versions[0]!.version
  versions.unshift(trained)
  const modelName = SUBJECTS[module].code
  recordModelUse(call.scope.world.platform, {
    module,
    scene: '模型训练',
    engine: 'LOCAL',
    tokens: 0,
    modelName,
  })
  return { ...trained, prevVersion, trainCostMs: 1 }
}
