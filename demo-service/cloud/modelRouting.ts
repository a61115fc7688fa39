import type { LlmInferResult, LlmModule } from '../../src/core/records/llm'
import type { Call } from '../core/call'
import { optional, text, type Reader } from '../core/input'
import { remembered } from '../core/world'
import { firstProvider } from './llmProviders'
import { judge, localModels, moduleCode, SUBJECTS, teach } from './localModels'
import { noteUse, type ModelUse } from './tokenLedger'

const ANSWER_TOKENS: Record<LlmModule, number> = { TRIP: 1600, COMFORT: 420 }

interface Answer extends Pick<ModelUse, 'engine' | 'providerCode' | 'modelName'> {
  score: number
  reason: string
}

/** What the cloud has answered, by the question. */
const answered = remembered(() => new Map<string, number>())

const features: Reader<Record<string, unknown>> = (value) => Object(value)

const numberIn = (given: Record<string, unknown>, key: string) => {
  const value = Object.hasOwn(given, key) ? given[key] : 0
  return typeof value === 'number' && Number.isFinite(value) ? value : 0
}

/** Asks the local model, then what is remembered, and only then a provider. */
export function infer(call: Call): LlmInferResult {
  const asked = call.read({ module: moduleCode, features, visitorKey: optional(text(60)) })
  const { module, visitorKey } = asked
  const { code, features: known, levels, top } = SUBJECTS[module]
  const inputs = Object.keys(known).map((key) => numberIn(asked.features, key))
  const platform = call.scope.world.platform
  const model = localModels(platform).get(module)
  const earlier = answered(platform)
  const question = JSON.stringify([module, inputs])

  function answer(): Answer {
    const version = model.versions.at(-1)!
    if (inputs.every((input) => input >= 0 && input <= top)) {
      const reason = `本地小模型 ${version.version} 直接作答，未调用云端`
      return { engine: 'LOCAL', score: judge(version, inputs), reason, modelName: code }
    }
    const known = earlier.get(question)
    if (known !== undefined) return { engine: 'CACHE', score: known, reason: '相同的请求已有答案，直接复用' }
    const { providerCode, providerName, modelName } = firstProvider(platform)
    const { score } = teach(model, inputs)
    earlier.set(question, score)
    const reason = `输入超出本地小模型的训练范围，转由${providerName}作答（模拟模式，未发起真实调用）`
    return { engine: 'CLOUD', score, reason, providerCode, modelName }
  }

  const { engine, score, reason, ...answerer } = answer()
  // Beyond the range, scores are cut off at 0 or 100: as samples they would bend the fit.
  if (engine === 'LOCAL') model.asked.push(inputs)
  const use = noteUse(platform, {
    ...answerer,
    module,
    scene: '路由推理',
    engine,
    tokens: ANSWER_TOKENS[module],
    visitorKey,
  })
  const [, level, advice] = levels.find(([from]) => score >= from)!
  return { engine, score, level, tokenCost: use.totalTokens, savedTokens: use.savedTokens, reason, advice }
}
