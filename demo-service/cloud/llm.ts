/*
 * Routes the model requests of the platform administrator and computes the usage figures from the
 * token ledger. Providers, local models and inference are handled in their own modules, whose
 * calls end up in the ledger as uses. The overview condenses those uses by module, engine and day,
 * while the log route returns them page by page.
 */
import { LLM_ENGINES, type LlmEngine, type LlmLedgerPage, type LlmOverview } from '../../src/core/records/llm'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { groupBy } from '../core/groups'
import { optional, integer } from '../core/input'
import { filtered } from '../core/lists'
import { listProviders, saveProvider, testProvider, toggleProvider } from './llmProviders'
import { distill, listModels, train } from './localModels'
import { infer } from './modelRouting'
import { LEDGER_MODULES, modelUses, type StoredUse } from './tokenLedger'

/** The average price of 1000 tokens, for input and output together. */
const YUAN_PER_THOUSAND = 0.0035

/**
 * Rounds to 0.01 yuan: 100,000 tokens cost 0.35, while 1000 tokens come out as 0.
 */
const yuanFor = (tokens: number) => Math.round((tokens / 1000) * YUAN_PER_THOUSAND * 100) / 100

const sum = (uses: StoredUse[], field: 'totalTokens' | 'savedTokens') =>
  uses.reduce((total, use) => total + use[field], 0)

const answeredBy = (uses: StoredUse[], engine: LlmEngine) => uses.filter((use) => use.engine === engine)

const callsIn = (uses: StoredUse[]) => ({
  localCalls: answeredBy(uses, 'LOCAL').length,
  cacheCalls: answeredBy(uses, 'CACHE').length,
  cloudCalls: answeredBy(uses, 'CLOUD').length,
  savedTokens: sum(uses, 'savedTokens'),
})

/**
 * The `days` parameter limits only the trend. All other figures cover every use in the ledger. The
 * local rate is the share of uses that spent no tokens, whichever engine answered. The saved rate
 * relates saved tokens to saved and used ones together: 300 saved and 100 used give 0.75. Both
 * rates are 0 instead of NaN when there is nothing to divide.
 */
function overview(call: Call): LlmOverview {
  const { scope } = call
  const days = call.read({ days: optional(integer(1, 90), 14) }).days
  const uses = modelUses(call).all()
  const usedTokens = sum(uses, 'totalTokens')
  const savedTokens = sum(uses, 'savedTokens')
  // The first ten characters of the time are the date, in the same form as `scope.day` returns for
  // the lookup in the trend.
  const byDay = groupBy(uses, ({ createTime }) => createTime.slice(0, 10))
  const modules = groupBy(uses, ({ module }) => module)
  return {
    scope: 'PLATFORM',
    scopeText: '汇总全部景区租户：票务系统与电商平台的大模型调用与本地承接',
    totalCalls: uses.length,
    ...callsIn(uses),
    localRate: uses.length && uses.filter(({ totalTokens }) => !totalTokens).length / uses.length,
    usedTokens,
    costYuan: yuanFor(usedTokens),
    savedRate: savedTokens && savedTokens / (savedTokens + usedTokens),
    estimatedAllCloudCostYuan: yuanFor(usedTokens + savedTokens),
    byModule: Object.entries(LEDGER_MODULES).flatMap(([module, moduleName]) => {
      const group = modules.get(module as StoredUse['module'])
      // A module without uses is left out, whereas each engine is listed below even with zero
      // calls.
      return group ? [{ moduleName, calls: group.length, ...callsIn(group) }] : []
    }),
    byEngine: Object.entries(LLM_ENGINES).map(([engine, engineText]) => {
      const group = answeredBy(uses, engine as LlmEngine)
      return {
        engineText,
        calls: group.length,
        usedTokens: sum(group, 'totalTokens'),
        savedTokens: sum(group, 'savedTokens'),
      }
    }),
    trend: Array.from({ length: days }, (_, index) => {
      // Counts up to today: with 14 days, index 0 gives -13 and index 13 gives 0.
      const day = scope.day(index + 1 - days)
      // A day without uses still gets a point with zeros, so the trend has no gaps.
      const group = byDay.get(day) ?? []
      return { label: day.slice(5), calls: group.length, savedTokens: sum(group, 'savedTokens') }
    }),
    models: listModels(call),
  }
}

function ledger(call: Call): LlmLedgerPage {
  const { page, size } = call.read({ page: optional(integer(1), 1), size: optional(integer(1, 100), 20) })
  const rows = filtered(modelUses(call).all(), call, {
    search: ['providerCode', 'modelName', 'visitorKey'],
    filterBy: ['module', 'engine'],
  })
  // Page 2 with size 20 holds rows 20 to 39, counted from 0. The total counts the filtered rows of
  // all pages, and a page past the end is empty.
  return { items: rows.slice((page - 1) * size, page * size), total: rows.length, page, size }
}

export const llmArea: Area = allow('PLATFORM_ADMIN', {
  'GET /api/v1/cloud/llm/providers': listProviders,
  'POST /api/v1/cloud/llm/provider/save': saveProvider,
  'POST /api/v1/cloud/llm/provider/{id}/toggle': toggleProvider,
  'POST /api/v1/cloud/llm/provider/{id}/test': testProvider,
  'GET /api/v1/cloud/llm/models': (call) => ({ items: listModels(call) }),
  'POST /api/v1/cloud/llm/distill': distill,
  'POST /api/v1/cloud/llm/train': train,
  'POST /api/v1/cloud/llm/infer': infer,
  'GET /api/v1/cloud/llm/overview': overview,
  'GET /api/v1/cloud/llm/logs': ledger,
})
