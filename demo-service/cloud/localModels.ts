/*
 * The platform's small models. Nothing is fitted here: the formula that judges a case is the model, and a training adds
 * a version whose error falls with the samples, as a real one's would. The teacher, a cloud provider, is simulated, too.
 */
import { LLM_MODULES, type LlmModule, type LocalModel } from '../../src/core/records/llm'
import type { Call } from '../core/call'
import { oneOf, whole } from '../core/input'
import { refuse } from '../core/refusal'
import { platformWide, records, scopeOf, type Place, type Scope } from '../core/world'
import { firstProvider } from './llmProviders'
import { modelUses, noteUse } from './tokenLedger'

const MIN_TRAIN_SAMPLES = 20
const DISTILL_TOKENS = 380

interface Subject {
  code: string
  /** Each input, and how much it counts. */
  features: Record<string, number>
  offset: number
  /** Inputs above it appear in no sample. */
  top: number
  /** How many samples each of the first trainings had, and how many wait since. The first ones weren't fed. */
  past: number[]
  waiting: number
  /** From a score upwards: what it is called, and what follows from it. */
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

/** What a model says to these inputs, from 0 to 100. */
export function judge(module: LlmModule, inputs: Record<string, number>): number {
  const { features, offset } = SUBJECTS[module]
  const sum = Object.entries(features).reduce(
    (points, [key, weight]) => points + weight * inputs[key]!,
    offset,
  )
  return Math.round(Math.min(100, Math.max(0, sum)) * 10) / 10
}

/** What a training on so many samples leaves: the mean errors, in points of 100, and how much it explains. */
export function qualityAfter(samples: number) {
  const unsure = 6 / samples
  const rounded = (value: number) => Math.round(value * 1000) / 1000
  return {
    looMae: rounded(1.5 * (1 + unsure)),
    mae: rounded(1.5 / (1 + unsure)),
    r2: rounded(0.96 / (1 + unsure)),
  }
}

interface KeptModel {
  module: LlmModule
  sampleCount: number
  /** So many cases somebody really asked about; feeding takes them first. */
  asked: number
  /** The newest first. */
  versions: Array<ReturnType<typeof versionOf>>
}

const versionOf = (number: number, sampleCount: number, lastTrainTime: string) => ({
  version: `v${number}`,
  sampleCount,
  ...qualityAfter(sampleCount),
  lastTrainTime,
})

function firstModel(scope: Scope, module: LlmModule): KeptModel {
  const { past, waiting } = SUBJECTS[module]
  const versions = past.map((count, at) =>
    versionOf(at + 1, count, `${scope.day(-9 * (past.length - at))} 03:00:00`),
  )
  return { module, sampleCount: past.at(-1)! + waiting, asked: 0, versions: versions.reverse() }
}

export const localModels = platformWide(
  records<KeptModel>('module', (scope) =>
    (Object.keys(LLM_MODULES) as LlmModule[]).map((module) => firstModel(scope, module)),
  ),
)

const pendingOf = ({ sampleCount, versions }: KeptModel) => sampleCount - versions[0]!.sampleCount

function show(model: KeptModel, servedToday: number): LocalModel {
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
    versions: versions.map((version, at) => ({ ...version, isCurrent: at ? 0 : 1 })),
  }
}

export function listModels(place: Place): LocalModel[] {
  const today = scopeOf(place).day()
  // A training has its line, too, but saved nobody a token.
  const served = modelUses(place).where(
    ({ engine, savedTokens, createTime }) =>
      engine === 'LOCAL' && savedTokens > 0 && createTime.startsWith(today),
  )
  return localModels(place)
    .all()
    .map((model) => show(model, served.filter(({ module }) => module === model.module).length))
}

export const moduleCode = oneOf<LlmModule>(LLM_MODULES)

export function distill(call: Call) {
  const { module, count } = call.read({ module: moduleCode, count: whole(1, 40) })
  const { providerCode, modelName } = firstProvider(call)
  const model = localModels(call).get(module)
  const fromUserData = Math.min(model.asked, count)
  model.asked -= fromUserData
  model.sampleCount += count
  noteUse(call.scope.world.platform, {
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
  noteUse(call.scope.world.platform, { module, scene: '模型训练', engine: 'LOCAL', tokens: 0, modelName })
  return { ...trained, prevVersion, trainCostMs: 1 }
}
