import { setTimeout as pause } from 'node:timers/promises'
import {
  COLLECT_PROVIDERS,
  MATCH_TYPES,
  NO_CENTRE,
  WORD_CATEGORIES,
  WORD_LEVELS,
  type AiNearbyMerchant,
  type NearbyConfig,
  type NearbyOverview,
  type NearbyRunResult,
  type SensitiveWordStats,
} from '../../../src/core/records/ec/nearby'
import { formatDateTime } from '../../../src/core/lib/dates'
import { allow, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { degrees, flag, oneOf, optional, saying, text, whole, yesNo, type Fields } from '../../core/input'
import { asAdded, filtered, listOf, removeFrom, saveIn } from '../../core/kept'
import { refuse } from '../../core/refusal'
import { tenantOf } from '../../tenants/tenantBook'
import { isWaiting, outcomeOf } from './judgements'
import { askModels, judged, library, noteCollection, type CollectedShop } from './library'
import { words, type Word } from './wordBook'

const isSubscribed = ({ scope }: Call) => !!tenantOf(scope, scope.tenantId)?.modules.includes('ai_nearby')

function overview(call: Call): NearbyOverview {
  const { config, centre, shops, facilities, daysLeft } = library(call)
  const items = judged(call.scope).all()
  return {
    subscribed: isSubscribed(call),
    daysToNextRun: daysLeft,
    merchantCount: shops.all().length,
    facilityCount: facilities.length,
    blockedCount: items.filter((one) => one.bizType?.startsWith('AI_') && outcomeOf(one) === 'BLOCKED')
      .length,
    pendingAuditCount: items.filter(isWaiting).length,
    config: {
      centerName: config.centerName || NO_CENTRE,
      radiusKm: config.radiusKm,
      exists: !!centre,
    },
  }
}

const settings: Fields<NearbyConfig> = {
  centerName: optional(saying('圆心名称最多 60 个字', text(60)), ''),
  centerLng: optional(saying('圆心经度应在 -180 到 180 之间', degrees(180)), null),
  centerLat: optional(saying('圆心纬度应在 -90 到 90 之间', degrees(90)), null),
  radiusKm: saying('采集半径应为 1 到 100 公里', whole(1, 100)),
  refreshIntervalDays: saying('更新周期应为 1 到 365 天', whole(1, 365)),
  providerCode: optional(oneOf(Object.keys(COLLECT_PROVIDERS) as Array<keyof typeof COLLECT_PROVIDERS>), ''),
  autoRefresh: flag,
  remark: optional(saying('备注最多 200 个字', text(200)), ''),
}

const MODELS_TAKE_MS = 300

async function run(call: Call): Promise<NearbyRunResult> {
  const { force } = call.read({ force: yesNo })
  const { scope } = call
  const around = library(call)
  const { centre, daysLeft, config } = around
  if (!isSubscribed(call)) refuse('本景区尚未开通「AI 周边商家信息数据库」模块')
  if (!centre) refuse('尚未配置采集圆心，请先在「采集配置」填写景区经纬度')
  if (around.isRunning) refuse('上一轮采集还在进行，请稍后在「采集批次」查看结果')
  if (!force && daysLeft !== null && daysLeft > 0) {
    refuse(`距下次刷新还有 ${daysLeft} 天，未到期不能采集。确需提前采集，请用「强制刷新」`)
  }
  const begun = around.begin()
  await pause(MODELS_TAKE_MS)
  const asked = askModels(scope, config)
  const counts = around.finish(begun, asked)
  noteCollection(scope, around)
  return {
    ...counts,
    degraded: asked.providerCode === 'LOCAL',
    degradeReason: asked.errMsg,
    simulated: asked.providerCode === 'SIMULATED',
  }
}

function shopList(call: Call): AiNearbyMerchant[] {
  const { detail } = call.read({ detail: optional(yesNo, false) })
  const { shops, dueAt, daysLeft } = library(call)
  const governed = ({ distanceKm, providerCode, auditStatus, status }: CollectedShop) => ({
    ...{ distanceKm, providerCode, auditStatus, status },
    ...{ simulated: 1, displayOnly: 1 },
    nextRefreshAt: dueAt ? formatDateTime(dueAt) : undefined,
    daysToRefresh: daysLeft ?? undefined,
  })
  return filtered(shops.all(), call, { search: ['name', 'address'], order: asAdded }).map((shop) => ({
    ...{ id: shop.id, merchantName: shop.name, address: shop.address, joinedAt: shop.joinedAt },
    ...(detail && governed(shop)),
  }))
}

/** The newest ones, as many as were asked for. */
const newest = <T>(rows: T[], call: Call): T[] =>
  rows.reverse().slice(0, call.read({ limit: optional(whole(1, 100_000), 100) }).limit)

/** Decided once and for good; what it is about then shows to visitors, or doesn't. */
function resolve(call: Call): void {
  const { pass } = call.read({ pass: yesNo })
  const item = judged(call.scope).get(call.params.id)
  if (!isWaiting(item)) refuse('该内容已经处理过，请刷新列表')
  Object.assign(item, { auditStatus: 'RESOLVED', action: pass ? 'PASSED' : 'BLOCKED' })
  const { shops, facilities } = library(call)
  const concerned =
    item.bizType === 'AI_MERCHANT' ? shops.all() : item.bizType === 'AI_FACILITY' ? facilities : []
  for (const place of concerned) {
    if (place.name === item.refName) place.auditStatus = outcomeOf(item)
  }
}

const word: Fields<Omit<Word, 'id'>> = {
  word: saying('敏感词应为 1 到 40 个字', text(40)),
  category: oneOf(Object.keys(WORD_CATEGORIES) as Array<Word['category']>),
  level: oneOf(Object.keys(WORD_LEVELS) as Array<Word['level']>),
  matchType: oneOf(Object.keys(MATCH_TYPES) as Array<Word['matchType']>),
  status: flag,
  remark: optional(saying('备注最多 200 个字', text(200)), ''),
}

const keepWord = saveIn(words, word)

function saveWord(call: Call): unknown {
  const { word: typed } = call.read({ word: word.word })
  const isOther = (one: Word) => one.word === typed && one.id !== call.input.id
  if (words(call).where(isOther).length) refuse('词库里已有这个词')
  return keepWord(call)
}

function wordStats(call: Call): SensitiveWordStats {
  const all = words(call).all()
  const byCategory: Record<string, number> = {}
  for (const { category } of all) byCategory[category] = (byCategory[category] ?? 0) + 1
  const blockCount = all.filter(({ level }) => level === 'BLOCK').length
  return { total: all.length, blockCount, reviewCount: all.length - blockCount, byCategory }
}

export const nearbyArea: Area = allow('menu:ec:ai:nearby', {
  'GET /api/v1/ec/ai/nearby/overview': overview,
  'GET /api/v1/ec/ai/nearby/config': (call) => library(call).config,
  'PUT /api/v1/ec/ai/nearby/config': (call) => void (library(call).config = call.read(settings)),
  'POST /api/v1/ec/ai/nearby/run': run,
  'GET /api/v1/ec/ai/nearby/merchant/list': shopList,
  'PUT /api/v1/ec/ai/nearby/merchant/{id}/status': (call) =>
    void library(call).shops.change(call.params.id, call.read({ status: flag })),
  'GET /api/v1/ec/ai/nearby/facility/list': (call) =>
    library(call)
      .facilities.filter(({ auditStatus }) => auditStatus === 'PASSED')
      .map(({ name: facilityName, type: facilityType, id, address, distanceKm }) => ({
        ...{ id, facilityName, facilityType, address, distanceKm },
        simulated: 1,
      })),
  'GET /api/v1/ec/ai/nearby/task/list': (call) => newest(library(call).runs.all(), call),
  'GET /api/v1/ec/ai/nearby/audit/pending': (call) => newest(judged(call.scope).where(isWaiting), call),
  'GET /api/v1/ec/ai/nearby/audit/trace': (call) =>
    newest(
      judged(call.scope).where(
        ({ auditStatus }) => !call.query.auditStatus || auditStatus === call.query.auditStatus,
      ),
      call,
    ),
  'POST /api/v1/ec/ai/nearby/audit/{id}/resolve': resolve,
  'GET /api/v1/ec/ai/nearby/audit/word/list': listOf(words, { same: ['category'] }),
  'GET /api/v1/ec/ai/nearby/audit/word/stats': wordStats,
  'POST /api/v1/ec/ai/nearby/audit/word': saveWord,
  'POST /api/v1/ec/ai/nearby/audit/word/{id}/delete': removeFrom(words),
})
