import type { TripModelVersion, TripTraining } from '../../../src/core/records/ec/trips'
import { ridge } from '../../core/ridge'
import { remembered, type Scope } from '../../core/world'
import { FIRST_WEIGHTS, plansOf, type KeptPlan } from './planBook'
import type { Weights } from './planner'

const RESTRAINT = 0.6
const FEWEST_SAMPLES = 8

interface TripModel extends Weights {
  r2: number
  /** The newest last. */
  growth: TripModelVersion[]
  /** So many of the park's plans, from the oldest, are samples; the trained ones are among them. */
  collected: number
  trained: number
}

function fit(model: TripModel, samples: KeptPlan[], triggerBy: string, at: string): void {
  const begun = performance.now()
  // The error for trips that it hasn't learned from, which falls with every further one.
  const {
    weights,
    offset,
    looMae: mae,
    r2,
  } = ridge(
    samples.map(({ factors }) => factors.map(({ value = 0 }) => value)),
    samples.map(({ rating }) => rating),
    RESTRAINT,
  )
  const version = model.version + 1
  Object.assign(model, { weights, offset, mae, r2, version, trained: samples.length })
  model.growth.push({
    version,
    trainSamples: samples.length,
    mae: Number(mae.toFixed(4)),
    r2: Number(r2.toFixed(3)),
    costMs: Math.max(1, Math.round(performance.now() - begun)),
    triggerBy,
    at,
  })
}

/** The trainings of the past: after which share of today's plans, and what started each. */
const PAST: Array<[share: number, triggerBy: string]> = [
  [0.3, 'AUTO'],
  [0.6, 'SCHEDULE'],
  [0.85, 'AUTO'],
]

/** Each park has a model of its own, fitted to its own plans. */
export const tripModel = remembered((scope): TripModel => {
  const model: TripModel = { ...FIRST_WEIGHTS, r2: 0, growth: [], collected: 0, trained: 0 }
  const plans = plansOf(scope)
  for (const [share, triggerBy] of PAST) {
    const samples = plans.slice(0, Math.floor(plans.length * share))
    if (samples.length >= FEWEST_SAMPLES) fit(model, samples, triggerBy, samples.at(-1)!.createTime)
  }
  model.collected = Math.floor(plans.length * 0.95)
  return model
})

/** Makes samples of the plans that came since the last time. */
export function collectSamples(scope: Scope): number {
  const model = tripModel(scope)
  const before = model.collected
  model.collected = plansOf(scope).length
  return model.collected - before
}

export function train(scope: Scope): TripTraining {
  const model = tripModel(scope)
  if (model.collected < FEWEST_SAMPLES)
    return { success: false, message: `样本不足 ${FEWEST_SAMPLES} 条，本次训练未生效` }
  if (model.collected === model.trained) return { success: false, message: '没有新的样本，本次训练未生效' }
  fit(model, plansOf(scope).slice(0, model.collected), 'MANUAL', scope.time())
  return { success: true, version: model.version }
}
