/*
 * Serves the office's pages for the places collected around a park: settings, collection runs,
 * results, decisions about texts and the word list. The handlers share one library per park, and
 * the decisions and words live in tables of their own. A run goes through the library from begin()
 * to finish(), with a pause between them. Each place carries a copy of its decision, so resolving
 * a text has to change both the record and the places.
 */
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
import {
  degrees,
  flag,
  oneOf,
  optional,
  withMessage,
  text,
  integer,
  yesNo,
  type Fields,
} from '../../core/input'
import { asAdded, filtered, listOf, removeFrom, saveIn } from '../../core/lists'
import { refuse } from '../../core/refusal'
import { tenantOf } from '../../tenants/tenantBook'
import { isWaiting, outcomeOf } from './judgements'
import { askModels, auditItems, collectedPlaces, recordCollection, type CollectedShop } from './library'
import { words, type Word } from './wordBook'

const isSubscribed = ({ scope }: Call) => !!tenantOf(scope, scope.tenantId)?.modules.includes('ai_nearby')

function overview(call: Call): NearbyOverview {
  const { config, centre, shops, facilities, daysLeft } = collectedPlaces(call)
  const items = auditItems(call.scope).all()
  // The two audit counts differ in reach: blocked ones include only the AI_ types, pending ones
  // also nicknames and products. Both count records, not places, and records outlive the run that
  // added them.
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

/**
 * Optional fields fall back to the given default when they are left out. Without both coordinates
 * the library has no centre, and run() refuses to start.
 */
const settings: Fields<NearbyConfig> = {
  centerName: optional(withMessage('圆心名称最多 60 个字', text(60)), ''),
  centerLng: optional(withMessage('圆心经度应在 -180 到 180 之间', degrees(180)), null),
  centerLat: optional(withMessage('圆心纬度应在 -90 到 90 之间', degrees(90)), null),
  radiusKm: withMessage('采集半径应为 1 到 100 公里', integer(1, 100)),
  refreshIntervalDays: withMessage('更新周期应为 1 到 365 天', integer(1, 365)),
  providerCode: optional(oneOf(Object.keys(COLLECT_PROVIDERS) as Array<keyof typeof COLLECT_PROVIDERS>), ''),
  autoRefresh: flag,
  remark: optional(withMessage('备注最多 200 个字', text(200)), ''),
}

/**
 * finish() writes the same 300 ms into the run's record as a number of its own, so change both
 * together.
 */
const MODELS_TAKE_MS = 300

async function run(call: Call): Promise<NearbyRunResult> {
  const { force } = call.read({ force: yesNo })
  const { scope } = call
  const currentLibrary = collectedPlaces(call)
  // centre and daysLeft are getters: this takes their values before the run starts, when daysLeft
  // still refers to the previous finished run.
  const { centre, daysLeft, config } = currentLibrary
  if (!isSubscribed(call)) refuse('本景区尚未开通「AI 周边商家信息数据库」模块')
  if (!centre) refuse('尚未配置采集圆心，请先在「采集配置」填写景区经纬度')
  if (currentLibrary.isRunning) refuse('上一轮采集还在进行，请稍后在「采集批次」查看结果')
  // daysLeft is null before the first finished run, which may therefore start at once. Part of a
  // day counts as a whole one: with an interval of 90 days, a run from 38 days ago leaves 52 days,
  // and half a day left still refuses.
  if (!force && daysLeft !== null && daysLeft > 0) {
    refuse(`距下次刷新还有 ${daysLeft} 天，未到期不能采集。确需提前采集，请用「强制刷新」`)
  }
  // The new run has status 0, which makes isRunning true. It has to be added before the pause, and
  // without an await after the check above, so that a second request during the pause is refused.
  const begun = currentLibrary.begin()
  await pause(MODELS_TAKE_MS)
  const modelResult = askModels(scope, config)
  const counts = currentLibrary.finish(begun, modelResult)
  // Has to follow finish(), because the tokens are counted from the names and addresses of the
  // places now in the library.
  recordCollection(scope, currentLibrary)
  // LOCAL means that at least one enabled provider with a key was tried and failed, and errMsg
  // names each of them. SIMULATED means that there was none to try, so errMsg is empty.
  return {
    ...counts,
    degraded: modelResult.providerCode === 'LOCAL',
    degradeReason: modelResult.errMsg,
    simulated: modelResult.providerCode === 'SIMULATED',
  }
}

/**
 * Lists hidden shops and those still waiting for a decision too, unlike the visitors' list. The
 * refresh dates are the same in each row, because a run replaces all shops together.
 */
function shopList(call: Call): AiNearbyMerchant[] {
  const { detail } = call.read({ detail: optional(yesNo, false) })
  const { shops, dueAt, daysLeft } = collectedPlaces(call)
  const adminFields = ({ distanceKm, providerCode, auditStatus, status }: CollectedShop) => ({
    distanceKm,
    providerCode,
    auditStatus,
    status,
    simulated: 1,
    displayOnly: 1,
    nextRefreshAt: dueAt ? formatDateTime(dueAt) : undefined,
    daysToRefresh: daysLeft ?? undefined,
  })
  return filtered(shops.all(), call, { search: ['name', 'address'], order: asAdded }).map((shop) => ({
    id: shop.id,
    merchantName: shop.name,
    address: shop.address,
    joinedAt: shop.joinedAt,
    ...(detail && adminFields(shop)),
  }))
}

/** The newest rows, up to the requested limit. */
const newest = <T>(rows: T[], call: Call): T[] =>
  rows.reverse().slice(0, call.read({ limit: optional(integer(1, 100_000), 100) }).limit)

/** A final decision, which shows or hides the places with this text. */
function resolve(call: Call): void {
  const { pass } = call.read({ pass: yesNo })
  const item = auditItems(call.scope).get(call.params.id)
  // A decided item can't be decided again, so a second click or an outdated list doesn't overturn
  // the first decision.
  if (!isWaiting(item)) refuse('该内容已经处理过，请刷新列表')
  Object.assign(item, { auditStatus: 'RESOLVED', action: pass ? 'PASSED' : 'BLOCKED' })
  const { shops, facilities } = collectedPlaces(call)
  // Nicknames and products have no places here, so for them the list is empty and only the record
  // changes.
  const placesOfType = [
    ...(item.bizType === 'AI_MERCHANT' ? shops.all() : []),
    ...(item.bizType === 'AI_FACILITY' ? facilities : []),
  ]
  // Visitors' lists read the copy in the place, not the record. A blocked shop stays in the table,
  // unseen by visitors, until the next run looks up its text again.
  for (const place of placesOfType) {
    if (place.name === item.refName) place.auditStatus = outcomeOf(item)
  }
}

const word: Fields<Omit<Word, 'id'>> = {
  word: withMessage('敏感词应为 1 到 40 个字', text(40)),
  category: oneOf(Object.keys(WORD_CATEGORIES) as Array<Word['category']>),
  level: oneOf(Object.keys(WORD_LEVELS) as Array<Word['level']>),
  matchType: oneOf(Object.keys(MATCH_TYPES) as Array<Word['matchType']>),
  status: flag,
  remark: optional(withMessage('备注最多 200 个字', text(200)), ''),
}

const saveWordRecord = saveIn(words, word)

function saveWord(call: Call): unknown {
  const { word: typed } = call.read({ word: word.word })
  // Leaves out the record being edited, so that its level or remark can change while the word
  // stays. A new word has no id in the request, so any equal word refuses it.
  const isOther = (one: Word) => one.word === typed && one.id !== call.input.id
  if (words(call).where(isOther).length) refuse('词库里已有这个词')
  return saveWordRecord(call)
}

/**
 * Includes inactive words. Whatever isn't BLOCK counts as review: the initial nine words give 5
 * and 4. Categories without words are missing from byCategory, which starts with GAMBLE at 3.
 */
function wordStats(call: Call): SensitiveWordStats {
  const all = words(call).all()
  const byCategory: Record<string, number> = {}
  for (const { category } of all) byCategory[category] = (byCategory[category] ?? 0) + 1
  const blockCount = all.filter(({ level }) => level === 'BLOCK').length
  return { total: all.length, blockCount, reviewCount: all.length - blockCount, byCategory }
}

export const nearbyArea: Area = allow('menu:ec:ai:nearby', {
  'GET /api/v1/ec/ai/nearby/overview': overview,
  'GET /api/v1/ec/ai/nearby/config': (call) => collectedPlaces(call).config,
  'PUT /api/v1/ec/ai/nearby/config': (call) => {
    // Replaces the whole configuration. Places already collected stay as they are until the next
    // run.
    collectedPlaces(call).config = call.read(settings)
  },
  'POST /api/v1/ec/ai/nearby/run': run,
  'GET /api/v1/ec/ai/nearby/merchant/list': shopList,
  'PUT /api/v1/ec/ai/nearby/merchant/{id}/status': (call) => {
    // Status 0 hides the shop from visitors. Later runs take the status over by id, even if the
    // shop was absent from a run in between.
    collectedPlaces(call).shops.change(call.params.id, call.read({ status: flag }))
  },
  'GET /api/v1/ec/ai/nearby/facility/list': (call) =>
    collectedPlaces(call)
      .facilities.filter(({ auditStatus }) => auditStatus === 'PASSED')
      .map(({ name: facilityName, type: facilityType, id, address, distanceKm }) => ({
        id,
        facilityName,
        facilityType,
        address,
        distanceKm,
        simulated: 1,
      })),
  'GET /api/v1/ec/ai/nearby/task/list': (call) => newest(collectedPlaces(call).runs.all(), call),
  'GET /api/v1/ec/ai/nearby/audit/pending': (call) => newest(auditItems(call.scope).where(isWaiting), call),
  'GET /api/v1/ec/ai/nearby/audit/trace': (call) =>
    newest(
      auditItems(call.scope).where(
        ({ auditStatus }) => !call.query.auditStatus || auditStatus === call.query.auditStatus,
      ),
      call,
    ),
  'POST /api/v1/ec/ai/nearby/audit/{id}/resolve': resolve,
  'GET /api/v1/ec/ai/nearby/audit/word/list': listOf(words, { filterBy: ['category'] }),
  'GET /api/v1/ec/ai/nearby/audit/word/stats': wordStats,
  'POST /api/v1/ec/ai/nearby/audit/word': saveWord,
  'POST /api/v1/ec/ai/nearby/audit/word/{id}/delete': removeFrom(words),
})
