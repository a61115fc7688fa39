/*
 * Rates how pleasant a visit to the park is at the moment. Ticket orders and product views are counted; web views
 * and the weather are estimates, and the page says so.
 */
import { formatDate, formatDateTime } from '../../../src/core/lib/dates'
import type { ComfortGrowthPoint, ComfortReading, ComfortSample } from '../../../src/core/records/ec/comfort'
import { scoreFor, qualityAfter } from '../../cloud/localModels'
import { recordModelUse } from '../../cloud/tokenLedger'
import { createDice } from '../../core/dice'
import { perScope, scopeOf, type ScopeOrCall, type Scope } from '../../core/world'
import { orderBook, STATUS, type Order, type Ticket } from '../../orders/orderBook'
import { weatherAt } from '../../scenic/weather'
import { isOta } from '../../tickets/channels'
import { products } from '../products/productBook'

const MINUTE_MS = 60_000
const COLLECT_MS = 10 * MINUTE_MS
const REFRESH_MS = 5 * MINUTE_MS
const DAY_MS = 24 * 60 * MINUTE_MS
/** Samples are made up for at most this period: at the start, and after a time without calls. */
const FIRST_SAMPLES_MS = 2 * DAY_MS

export const TRAIN_AFTER_SAMPLES = 20
export const KEEP_DAYS = 90
export const KEEP_SAMPLES = 5000

/** Assumed length of a visit. */
const VISIT_MS = 4 * 60 * MINUTE_MS
/** Visitors in the park at the same time. */
const CAPACITY = 240
const VIEWS_BEFORE_A_PURCHASE = 12
const USUAL_VIEWS = 900
const PLEASANT_DEGREES = 22

interface Model {
  samples: ComfortSample[]
  trainings: Array<ComfortGrowthPoint & { time: string }>
  /** When the next sample is due. */
  nextSampleAt: number
  /** Product views that the shop had at the start; only later ones count. */
  viewsAtStart: number
  reading?: ComfortReading & { comfortScore: number; crowdLevel: number; time: number }
}

const rounded = (value: number, digits = 3) => Number(value.toFixed(digits))

const viewsOfShop = (scope: Scope) =>
  products(scope)
    .all()
    .reduce((sum, { viewCount }) => sum + viewCount, 0)

const models = perScope((scope): Model => ({
  samples: [],
  trainings: [],
  nextSampleAt: scope.isSeeded ? 0 : scope.now(),
  viewsAtStart: viewsOfShop(scope),
}))

function inputsAt(scope: Scope, model: Model, time: number) {
  const isStaying = ({ refunded, checkTime }: Ticket) =>
    !refunded && !(checkTime && checkTime < time - VISIT_MS)
  const isOnline = ({ channel }: Order) => channel === 'self' || isOta(channel)
  const orders = orderBook(scope)
    .ofDay(formatDate(time))
    .filter(({ createTime, status }) => createTime <= time && status !== STATUS.cancelled)
  const ticketBooked = orders.reduce((sum, { tickets }) => sum + tickets.filter(isStaying).length, 0)
  // The total of views drops when a product is removed.
  const newViews = Math.max(0, viewsOfShop(scope) - model.viewsAtStart)
  const ecView = orders.filter(isOnline).length * VIEWS_BEFORE_A_PURCHASE + newViews
  const webView = Math.round(ecView / 2) + createDice(time / MINUTE_MS).below(40)
  const { temp, text } = weatherAt(time)
  const features = {
    load: rounded(ticketBooked / CAPACITY),
    heat: rounded((ecView + webView / 2) / USUAL_VIEWS),
    weather: rounded(Math.max(0, 1 - Math.abs(temp - PLEASANT_DEGREES) / 30)),
    rain: text.includes('雨') ? 1 : 0,
  }
  return { ticketBooked, ecView, webView, weatherTemp: rounded(temp, 1), features }
}

export const pendingOf = ({ samples }: Model) => samples.filter(({ isTrainUsed }) => !isTrainUsed).length

/** Visitors give no scores: the model's own formula rates each sample. */
function takeSample(scope: Scope, model: Model, time: number, sampleWeight = 1): ComfortSample {
  const { features, ...inputs } = inputsAt(scope, model, time)
  const sample = {
    ...inputs,
    sampleTime: formatDateTime(time),
    ticketCapacity: CAPACITY,
    comfortScore: scoreFor('COMFORT', features),
    sampleWeight,
    isTrainUsed: 0,
  }
  model.samples.push(sample)
  if (pendingOf(model) >= TRAIN_AFTER_SAMPLES) addVersion(model, 'AUTO', time)
  return sample
}

function addVersion({ samples, trainings }: Model, triggerBy: 'AUTO' | 'MANUAL', time: number): number {
  const version = trainings.length + 1
  const { looMae: mae, r2 } = qualityAfter(samples.length)
  trainings.push({ version, triggerBy, time: formatDateTime(time), mae, r2, trainSamples: samples.length })
  for (const sample of samples) sample.isTrainUsed = 1
  return version
}

/** Adds the samples that were due since the last call, with their trainings. */
export function comfortModel(scopeOrCall: ScopeOrCall): Model {
  const scope = scopeOf(scopeOrCall)
  const model = models(scope)
  const now = scope.now()
  model.nextSampleAt = Math.max(model.nextSampleAt, now - FIRST_SAMPLES_MS)
  while (model.nextSampleAt <= now) {
    takeSample(scope, model, model.nextSampleAt)
    model.nextSampleAt += COLLECT_MS
  }
  return model
}

/** Tokens that a cloud model would take for a rating. */
const RATING_TOKENS = 420
const recordUse = (scope: Scope, scene: string, tokens = 0) =>
  recordModelUse(scope, { module: 'COMFORT', scene, engine: 'LOCAL', tokens, modelName: 'comfort-ridge' })

/** A sample taken by hand has double weight. */
export const collect = ({ scope }: { scope: Scope }): ComfortSample =>
  takeSample(scope, comfortModel(scope), scope.now(), 2)

export function train({ scope }: { scope: Scope }) {
  const model = comfortModel(scope)
  if (model.samples.length < TRAIN_AFTER_SAMPLES) {
    return { success: false, message: `样本不足 ${TRAIN_AFTER_SAMPLES} 条，先采集样本` }
  }
  if (!pendingOf(model)) return { success: false, message: '没有新样本，模型保持不变' }
  recordUse(scope, '模型训练')
  return { success: true, version: addVersion(model, 'MANUAL', scope.now()) }
}

/** Deletes samples that were used for training, if they are too old or too many. */
export function cleanUp({ scope }: { scope: Scope }) {
  const model = comfortModel(scope)
  const before = model.samples.length
  const oldest = scope.time(-KEEP_DAYS * DAY_MS)
  model.samples = model.samples.filter(
    ({ isTrainUsed, sampleTime }, index) =>
      !isTrainUsed || (sampleTime >= oldest && index >= before - KEEP_SAMPLES),
  )
  return { deleted: before - model.samples.length, kept: model.samples.length }
}

const LEVELS: Array<[from: number, text: string]> = [
  [80, '非常舒适'],
  [65, '比较舒适'],
  [50, '舒适度一般'],
  [35, '不太舒适'],
  [0, '不建议游览'],
]

/** Undefined before the first training. */
export function currentReading(scopeOrCall: ScopeOrCall): Model['reading'] {
  const scope = scopeOf(scopeOrCall)
  const model = comfortModel(scope)
  const time = scope.now()
  if (!model.trainings.length) return undefined
  if (model.reading && time - model.reading.time < REFRESH_MS) return model.reading
  const inputs = inputsAt(scope, model, time)
  const comfortScore = scoreFor('COMFORT', inputs.features)
  recordUse(scope, '舒适度评级', RATING_TOKENS)
  model.reading = {
    ...inputs,
    time,
    comfortScore,
    levelText: LEVELS.find(([from]) => comfortScore >= from)![1],
    crowdLevel: Math.min(5, 1 + Math.floor(inputs.features.load * 4)),
  }
  return model.reading
}
