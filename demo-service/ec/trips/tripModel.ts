import type { TripModelVersion, TripTraining } from '../../../src/core/records/ec/trips'
import { qualityAfter } from '../../cloud/localModels'
import { remembered, type Scope } from '../../core/world'
import { plansOf } from './planBook'

const FEWEST_SAMPLES = 8

interface TripModel {
  /** The newest last. */
  growth: Array<TripModelVersion & { mae: number }>
  /** So many of the park's plans, from the oldest, are samples; the trained ones are among them. */
  collected: number
}

/** The formula stays as `TRIP_FACTORS` has it; a training makes it a new version with a smaller error. */
function addVersion({ growth }: TripModel, trainSamples: number, triggerBy: string, at: string): number {
  const version = growth.length + 1
  const { looMae, r2 } = qualityAfter(trainSamples)
  // Trips are weighed by fractions, not by points.
  growth.push({ version, trainSamples, mae: Number((looMae / 40).toFixed(4)), r2, costMs: 1, triggerBy, at })
  return version
}

/** The trainings of the past: after which share of today's plans, and what started each. */
const PAST: Array<[share: number, triggerBy: string]> = [
  [0.3, 'AUTO'],
  [0.6, 'SCHEDULE'],
  [0.85, 'AUTO'],
]

export const tripModel = remembered((scope): TripModel => {
  const plans = plansOf(scope)
  const model: TripModel = { growth: [], collected: Math.floor(plans.length * 0.95) }
  for (const [share, triggerBy] of PAST) {
    const count = Math.floor(plans.length * share)
    if (count >= FEWEST_SAMPLES) addVersion(model, count, triggerBy, plans[count - 1]!.createTime)
  }
  return model
})

export const pendingOf = ({ growth, collected }: TripModel): number =>
  collected - (growth.at(-1)?.trainSamples ?? 0)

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
  if (!pendingOf(model)) return { success: false, message: '没有新的样本，本次训练未生效' }
  return { success: true, version: addVersion(model, model.collected, 'MANUAL', scope.time()) }
}
