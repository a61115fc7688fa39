/*
 * The park's small model of how pleasant a visit is just now. Ticket orders and the views of the shop are counted;
 * the views elsewhere on the web and the weather are only reckoned, and the page says so.
 */
import { formatDate, formatDateTime } from '../../../src/core/lib/dates'
import type { ComfortGrowthPoint, ComfortReading, ComfortSample } from '../../../src/core/records/ec/comfort'
import { judge, qualityAfter } from '../../cloud/localModels'
import { noteUse } from '../../cloud/tokenLedger'
import { createDice } from '../../core/dice'
import { remembered, scopeOf, type Place, type Scope } from '../../core/world'
import { orderBook, STATUS, type Order, type Ticket } from '../../orders/orderBook'
import { weatherAt } from '../../scenic/weather'
import { isOta } from '../../tickets/channels'
import { products } from '../products/productBook'

const MINUTE_MS = 60_000
const COLLECT_MS = 10 * MINUTE_MS
const REFRESH_MS = 5 * MINUTE_MS
const DAY_MS = 24 * 60 * MINUTE_MS
/** So old is the model when the service starts; after a longer silence it catches up on no more. */
const FIRST_SAMPLES_MS = 2 * DAY_MS

export const AUTO_TRAIN = 20
export const KEEP_DAYS = 90
export const KEEP_SAMPLES = 5000

/** Who came earlier has left. */
const VISIT_MS = 4 * 60 * MINUTE_MS
/** Visitors at a time. */
const CAPACITY = 240
const VIEWS_BEFORE_A_PURCHASE = 12
const USUAL_VIEWS = 900
const PLEASANT_DEGREES = 22

interface Model {
  samples: ComfortSample[]
  trainings: Array<ComfortGrowthPoint & { time: string }>
  /** When the next sample is due. */
  due: number
  /** The views that the shop had before the model began to count. */
  viewsBefore: number
  reading?: ComfortReading & { comfortScore: number; crowdLevel: number; time: number }
}

const rounded = (value: number, digits = 3) => Number(value.toFixed(digits))

const viewsOfShop = (scope: Scope) =>
  products(scope)
    .all()
    .reduce((sum, { viewCount }) => sum + viewCount, 0)

const models = remembered((scope): Model => ({
  samples: [],
  trainings: [],
  due: scope.seeded ? 0 : scope.now(),
  viewsBefore: viewsOfShop(scope),
}))

function inputsAt(scope: Scope, model: Model, time: number) {
  const isStaying = ({ refunded, checkTime }: Ticket) =>
    !refunded && !(checkTime && checkTime < time - VISIT_MS)
  const isOnline = ({ channel }: Order) => channel === 'self' || isOta(channel)
  const orders = orderBook(scope)
    .ofDay(formatDate(time))
    .filter(({ createTime, status }) => createTime <= time && status !== STATUS.cancelled)
  const ticketBooked = orders.reduce((sum, { tickets }) => sum + tickets.filter(isStaying).length, 0)
  // A product that was removed has taken its views along.
  const newViews = Math.max(0, viewsOfShop(scope) - model.viewsBefore)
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

/** Nobody asks the visitors: the model's own formula judges each sample. */
function takeSample(scope: Scope, model: Model, time: number, sampleWeight = 1): ComfortSample {
  const { features, ...inputs } = inputsAt(scope, model, time)
  const sample = {
    ...inputs,
    sampleTime: formatDateTime(time),
    ticketCapacity: CAPACITY,
    comfortScore: judge('COMFORT', features),
    sampleWeight,
    isTrainUsed: 0,
  }
  model.samples.push(sample)
  if (pendingOf(model) >= AUTO_TRAIN) addVersion(model, 'AUTO', time)
  return sample
}

function addVersion({ samples, trainings }: Model, triggerBy: 'AUTO' | 'MANUAL', time: number): number {
  const version = trainings.length + 1
  const { looMae: mae, r2 } = qualityAfter(samples.length)
  trainings.push({ version, triggerBy, time: formatDateTime(time), mae, r2, trainSamples: samples.length })
  for (const sample of samples) sample.isTrainUsed = 1
  return version
}

/** The model as its schedule has left it, which is made up for whenever somebody looks. */
export function comfortModel(place: Place): Model {
  const scope = scopeOf(place)
  const model = models(scope)
  const now = scope.now()
  model.due = Math.max(model.due, now - FIRST_SAMPLES_MS)
  for (; model.due <= now; model.due += COLLECT_MS) takeSample(scope, model, model.due)
  return model
}

/** A cloud model would take so many tokens for a rating; a training takes none. */
const RATING_TOKENS = 420
const note = (scope: Scope, scene: string, tokens = 0) =>
  noteUse(scope, { module: 'COMFORT', scene, engine: 'LOCAL', tokens, modelName: 'comfort-ridge' })

/** Who takes one by hand wants it to count. */
export const collect = ({ scope }: { scope: Scope }): ComfortSample =>
  takeSample(scope, comfortModel(scope), scope.now(), 2)

export function train({ scope }: { scope: Scope }) {
  const model = comfortModel(scope)
  if (model.samples.length < AUTO_TRAIN) {
    return { success: false, message: `样本不足 ${AUTO_TRAIN} 条，先采集样本` }
  }
  if (!pendingOf(model)) return { success: false, message: '没有新样本，模型保持不变' }
  note(scope, '模型训练')
  return { success: true, version: addVersion(model, 'MANUAL', scope.now()) }
}

/** Deletes what has been learnt from and is too old, or too much. */
export function cleanUp({ scope }: { scope: Scope }) {
  const model = comfortModel(scope)
  const before = model.samples.length
  const oldest = scope.time(-KEEP_DAYS * DAY_MS)
  model.samples = model.samples.filter(
    ({ isTrainUsed, sampleTime }, at) =>
      !isTrainUsed || (sampleTime >= oldest && at >= before - KEEP_SAMPLES),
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

/** The rating that holds now; none before the first training. */
export function currentReading(place: Place): Model['reading'] {
  const scope = scopeOf(place)
  const model = comfortModel(scope)
  const time = scope.now()
  if (!model.trainings.length) return undefined
  if (model.reading && time - model.reading.time < REFRESH_MS) return model.reading
  const inputs = inputsAt(scope, model, time)
  const comfortScore = judge('COMFORT', inputs.features)
  note(scope, '舒适度评级', RATING_TOKENS)
  return (model.reading = {
    ...inputs,
    ...{ time, comfortScore },
    levelText: LEVELS.find(([from]) => comfortScore >= from)![1],
    crowdLevel: Math.min(5, 1 + Math.floor(inputs.features.load * 4)),
  })
}
