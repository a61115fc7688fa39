/*
 * Decides which engine answers a request for a score, records the use in the ledger and returns
 * the score with its level and advice. The choice affects tokens and the stated reason, but not
 * the score, which comes from the same formula each time. Earlier cloud questions and the local
 * models are kept at platform level, so tenants share them.
 */
import type { LlmInferResult, LlmModule } from '../../src/core/records/llm'
import type { Call } from '../core/call'
import { optional, text, type Reader } from '../core/input'
import { perScope } from '../core/world'
import { firstProvider } from './llmProviders'
import { scoreFor, localModels, moduleCode, SUBJECTS } from './localModels'
import { recordModelUse, type ModelUse } from './tokenLedger'

const ANSWER_TOKENS: Record<LlmModule, number> = { TRIP: 1600, COMFORT: 420 }

type Answer = Pick<ModelUse, 'engine' | 'providerCode' | 'modelName'> & { reason: string }

/** Requests that a cloud provider has answered before. */
const answered = perScope(() => new Set<string>())

/**
 * `Object` turns null or undefined into an empty object, so missing features count as zeros
 * instead of failing.
 */
const features: Reader<Record<string, unknown>> = (value) => Object(value)

const numberIn = (fields: Record<string, unknown>, key: string) => {
  // Only the request's own fields count, not properties inherited from the prototype.
  const value = Object.hasOwn(fields, key) ? fields[key] : 0
  return typeof value === 'number' && Number.isFinite(value) ? value : 0
}

/** Answers with the local model, else from the cache, and only then with a cloud provider. */
export function infer(call: Call): LlmInferResult {
  const request = call.read({ module: moduleCode, features, visitorKey: optional(text(60)) })
  const { module, visitorKey } = request
  const { code, features: weights, levels, top } = SUBJECTS[module]
  const inputs = Object.fromEntries(Object.keys(weights).map((key) => [key, numberIn(request.features, key)]))
  const platform = call.scope.world.platform
  const earlier = answered(platform)
  // The inputs follow the order of the weights and hold zeros for gaps. Requests that differ only
  // in field order or in unknown fields therefore share one cache entry.
  const question = JSON.stringify([module, inputs])

  function answer(): Answer {
    // A single input out of range is enough to leave the local model: for COMFORT, a load of 1.5
    // is still answered locally, 1.6 isn't.
    if (Object.values(inputs).every((input) => input >= 0 && input <= top)) {
      const model = localModels(platform).get(module)
      // `distill` later draws on this count for its samples.
      model.newRequests += 1
      const reason = `本地小模型 ${model.versions[0]!.version} 直接作答，未调用云端`
      return { engine: 'LOCAL', reason, modelName: code }
    }
    if (earlier.has(question)) return { engine: 'CACHE', reason: '相同的请求已有答案，直接复用' }
    const { providerCode, providerName, modelName } = firstProvider(platform)
    earlier.add(question)
    const reason = `输入超出本地小模型的训练范围，转由${providerName}作答（模拟模式，未发起真实调用）`
    return { engine: 'CLOUD', reason, providerCode, modelName }
  }

  const { reason, ...answerer } = answer()
  const score = scoreFor(module, inputs)
  const use = recordModelUse(platform, {
    ...answerer,
    module,
    scene: '路由推理',
    tokens: ANSWER_TOKENS[module],
    visitorKey,
  })
  // The levels run from high to low and end at 0, and no score is below 0, so one always matches.
  // COMFORT with all inputs zero scores 68 and gets the level that starts at 50.
  const [, level, advice] = levels.find(([from]) => score >= from)!
  const { engine, totalTokens: tokenCost, savedTokens } = use
  return { engine, score, level, tokenCost, savedTokens, reason, advice }
}
