import type { TripModelVersion, TripTraining } from '../../../src/core/records/ec/trips'
import { qualityAfter } from '../../cloud/localModels'
import { perScope, type Scope } from '../../core/world'
import { plansOf } from './planBook'

const MIN_SAMPLES = 8

interface TripModel {
  /** Trained versions, the newest last. */
  growth: Array<TripModelVersion & { mae: number }>
  /** Number of plans used as samples, counted from the oldest. Includes those of earlier trainings. */
  collected: number
}

/** A training doesn't change the weights in `TRIP_FACTORS`: it adds a version with a smaller error. */
function addVersion({ growth }: TripModel, trainSamples: number, triggerBy: string, at: string): number {
  const version = growth.length + 1
  const { looMae, r2 } = qualityAfter(trainSamples)
  // `qualityAfter` gives the error in points; trip models have it as a fraction.
  growth.push({ version, trainSamples, mae: Number((looMae / 40).toFixed(4)), r2, costMs: 1, triggerBy, at })
  return version
}

/** Earlier trainings: the share of today's plans that each used, and its trigger. */
const PAST: Array<[share: number, triggerBy: string]> = [
  [0.3, 'AUTO'],
  [0.6, 'SCHEDULE'],
  [0.85, 'AUTO'],
]

export const tripModel = perScope((scope): TripModel => {
  const plans = plansOf(scope)
  const model: TripModel = { growth: [], collected: Math.floor(plans.length * 0.95) }
  for (const [share, triggerBy] of PAST) {
    const count = Math.floor(plans.length * share)
    if (count >= MIN_SAMPLES) addVersion(model, count, triggerBy, plans[count - 1]!.createTime)
  }
  return model
})

export const pendingOf = ({ growth, collected }: TripModel): number =>
  collected - (growth.at(-1)?.trainSamples ?? 0)

/** Adds the plans that were made since the last call to the samples. */
export function collectSamples(scope: Scope): number {
  const model = tripModel(scope)
  const before = model.collected
  model.collected = plansOf(scope).length
  return model.collected - before
}

export function train(scope: Scope): TripTraining {
  const model = tripModel(scope)
  if (model.collected < MIN_SAMPLES)
    return { success: false, message: `样本不足 ${MIN_SAMPLES} 条，本次训练未生效` }
  if (!pendingOf(model)) return { success: false, message: '没有新的样本，本次训练未生效' }
  return { success: true, version: addVersion(model, model.collected, 'MANUAL', scope.time()) }
}
