/*
 * The platform's two small models. They are really fitted, in the moment of a training, to the samples that feeding
 * made; only the teacher, a cloud provider, is simulated.
 */
import { LLM_MODULES, type LlmModule, type LocalModel } from '../../src/core/records/llm'
import type { Call } from '../core/call'
import { createDice, type Dice } from '../core/dice'
import { oneOf, whole } from '../core/input'
import { refuse } from '../core/refusal'
import { ridge, type Fit } from '../core/ridge'
import { platformWide, records, scopeOf, type Place, type Scope } from '../core/world'
import { firstProvider } from './llmProviders'
import { modelUses, noteUse } from './tokenLedger'

const MIN_TRAIN_SAMPLES = 20
const DISTILL_TOKENS = 380

interface Subject {
  code: string
  /** Each input, and how much the teacher lets it count. */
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
    features: { load: -42, heat: -12, weather: 24, rain: -18 },
    offset: 92,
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

interface Sample {
  inputs: number[]
  score: number
}

interface Version extends Fit {
  version: string
  sampleCount: number
  trainedAt: string
}

interface KeptModel {
  module: LlmModule
  samples: Sample[]
  /** Inputs that somebody really asked about; feeding takes them first. */
  asked: number[][]
  versions: Version[]
  dice: Dice
}

const clamped = (score: number) => Math.round(Math.min(100, Math.max(0, score)) * 10) / 10
const rounded = (value: number) => Math.round(value * 1000) / 1000

const weigh = (inputs: number[], weights: number[], offset: number) =>
  inputs.reduce((sum, input, at) => sum + input * weights[at]!, offset)

/** What the simulated cloud model says, never twice quite the same. */
export function teach({ module, dice }: KeptModel, inputs: number[]): Sample {
  const { features, offset } = SUBJECTS[module]
  return { inputs, score: clamped(weigh(inputs, Object.values(features), offset) + dice.below(60) / 10 - 3) }
}

function invented({ module, dice }: KeptModel): number[] {
  const { features, top } = SUBJECTS[module]
  return Object.keys(features).map(() => (dice.below(101) / 100) * top)
}

function fit({ samples, versions }: KeptModel, trainedAt: string): Version {
  const found = ridge(
    samples.map(({ inputs }) => inputs),
    samples.map(({ score }) => score),
  )
  const version = { ...found, version: `v${versions.length + 1}`, sampleCount: samples.length, trainedAt }
  versions.push(version)
  return version
}

function firstModel(scope: Scope, module: LlmModule): KeptModel {
  const model: KeptModel = { module, samples: [], asked: [], versions: [], dice: createDice(module.length) }
  const { past, waiting } = SUBJECTS[module]
  const feed = (upTo: number) => {
    while (model.samples.length < upTo) model.samples.push(teach(model, invented(model)))
  }
  past.forEach((count, at) => {
    feed(count)
    fit(model, `${scope.day(-9 * (past.length - at))} 03:00:00`)
  })
  feed(past.at(-1)! + waiting)
  return model
}

export const localModels = platformWide(
  records<KeptModel>('module', (scope) =>
    (Object.keys(LLM_MODULES) as LlmModule[]).map((module) => firstModel(scope, module)),
  ),
)

const pendingOf = ({ samples, versions }: KeptModel) => samples.length - (versions.at(-1)?.sampleCount ?? 0)

/** What a version says to these inputs. */
export const judge = ({ weights, offset }: Fit, inputs: number[]): number =>
  clamped(weigh(inputs, weights, offset))

function show(model: KeptModel, servedToday: number): LocalModel {
  const { module, samples, versions } = model
  const { code, features } = SUBJECTS[module]
  const current = versions.at(-1)!
  const hits = samples.filter(({ inputs, score }) => Math.abs(judge(current, inputs) - score) <= 3)
  const pendingSamples = pendingOf(model)
  return {
    module,
    moduleName: LLM_MODULES[module],
    modelCode: code,
    algo: 'RIDGE_CLOSED_FORM',
    featureCount: Object.keys(features).length,
    deployed: true,
    deployText: '已部署在平台本地，作答不消耗 token',
    version: current.version,
    status: '服务中',
    looMae: rounded(current.looMae),
    mae: rounded(current.mae),
    accuracy: `${((hits.length / samples.length) * 100).toFixed(1)}%`,
    r2: rounded(current.r2),
    sampleCount: samples.length,
    distillCount: samples.length - SUBJECTS[module].past[0]!,
    servedToday,
    lastTrainTime: current.trainedAt,
    weights: Object.keys(features).map((key, at) => ({ key, weight: rounded(current.weights[at]!) })),
    trainable: pendingSamples >= MIN_TRAIN_SAMPLES,
    pendingSamples,
    minTrainSamples: MIN_TRAIN_SAMPLES,
    versions: versions
      .map(({ version, sampleCount, looMae, r2, trainedAt }) => ({
        version,
        sampleCount,
        looMae: rounded(looMae),
        r2: rounded(r2),
        isCurrent: version === current.version ? 1 : 0,
        lastTrainTime: trainedAt,
      }))
      .reverse(),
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
  const real = model.asked.splice(0, count)
  const templates = Array.from({ length: count - real.length }, () => invented(model))
  model.samples.push(...[...real, ...templates].map((inputs) => teach(model, inputs)))
  noteUse(call.scope.world.platform, {
    module,
    scene: '样本投喂',
    engine: 'CLOUD',
    tokens: count * DISTILL_TOKENS,
    providerCode,
    modelName,
  })
  return {
    created: count,
    fromUserData: real.length,
    fromTemplate: templates.length,
    simulated: true,
    tokens: 0,
  }
}

export function train(call: Call) {
  const model = localModels(call).get(call.read({ module: moduleCode }).module)
  if (pendingOf(model) < MIN_TRAIN_SAMPLES) refuse(`新样本不足 ${MIN_TRAIN_SAMPLES} 条，请先投喂`)
  const prevVersion = model.versions.at(-1)?.version
  const start = performance.now()
  const { version, looMae, mae } = fit(model, call.scope.time())
  const trainCostMs = Math.ceil(performance.now() - start)
  noteUse(call.scope.world.platform, {
    module: model.module,
    scene: '模型训练',
    engine: 'LOCAL',
    tokens: 0,
    modelName: SUBJECTS[model.module].code,
  })
  return { prevVersion, version, looMae: rounded(looMae), mae: rounded(mae), trainCostMs }
}
