/*
 * Serves the office's page about the comfort rating, for holders of `ec:comfort:manage`.
 * Collecting, training and cleaning up are the model's own functions, used directly as handlers
 * because they need only `scope` from the call. Each route goes through `comfortModel`, which
 * first adds the samples that are due, so even reading can add samples and trainings.
 */
import type { ComfortOverview } from '../../../src/core/records/ec/comfort'
import { allow, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { groupBy } from '../../core/groups'
import { integer } from '../../core/input'
import type { Scope } from '../../core/world'
import { orderBook, STATUS } from '../../orders/orderBook'
import { percentOf } from '../../reports/salesSums'
import { channelName } from '../../tickets/channels'
import {
  TRAIN_AFTER_SAMPLES,
  cleanUp,
  collect,
  comfortModel,
  currentReading,
  KEEP_DAYS,
  KEEP_SAMPLES,
  pendingOf,
  train,
} from './comfortModel'

const DAY_MS = 24 * 3600_000
const SHOWN_TRAININGS = 12

const dataSource = {
  ticketBooked: '票务订单（当日在园与待入园）',
  ecView: '电商商品浏览记录',
  webView: '按浏览热度推算',
  weather: '按季节与日期推算',
}

/** Where the tickets of the last 24 hours were booked. */
function channels(scope: Scope) {
  const since = scope.now() - DAY_MS
  // Yields one entry per ticket, not per order: an order of three tickets adds three to its
  // channel.
  const tickets = orderBook(scope)
    .orders.filter(({ createTime, status }) => createTime >= since && status !== STATUS.cancelled)
    .flatMap((order) => order.tickets.map(() => order.channel))
  return [...groupBy(tickets, (channel) => channel)]
    .map(([channel, { length: cnt }]) => ({
      channelText: channelName(channel),
      cnt,
      pct: percentOf(cnt, tickets.length),
    }))
    .sort((a, b) => b.cnt - a.cnt)
}

function overview({ scope }: Call): ComfortOverview {
  const model = comfortModel(scope)
  // Before the first training there is no last entry; the empty object then leaves these values
  // undefined.
  const { version, mae, r2, time } = model.trainings.at(-1) ?? {}
  const reading = currentReading(scope)
  return {
    current: reading && { ...reading, dataSource },
    model: { version, mae, r2, lastTrainTime: time },
    channels: channels(scope),
    growth: model.trainings.slice(-SHOWN_TRAININGS).map(({ version, mae, r2, trainSamples, triggerBy }) => ({
      version,
      mae,
      r2,
      trainSamples,
      triggerBy,
    })),
    sampleTotal: model.samples.length,
    samplePending: pendingOf(model),
    autoTrainThreshold: TRAIN_AFTER_SAMPLES,
    retentionDays: KEEP_DAYS,
    maxSamplesKeep: KEEP_SAMPLES,
  }
}

/**
 * The samples route returns the latest ones, newest first. Its limit must be at least 1, since
 * `slice(-0)` would return the whole list.
 */
export const comfortArea: Area = allow('ec:comfort:manage', {
  'GET /api/v1/ec/comfort/admin/overview': overview,
  'GET /api/v1/ec/comfort/admin/samples': ({ scope, read }) =>
    comfortModel(scope)
      .samples.slice(-read({ limit: integer(1, 200) }).limit)
      .reverse(),
  'POST /api/v1/ec/comfort/admin/collect': collect,
  'POST /api/v1/ec/comfort/admin/train': train,
  'POST /api/v1/ec/comfort/admin/cleanup': cleanUp,
})
