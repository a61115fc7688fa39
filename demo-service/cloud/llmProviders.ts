/*
 * Keeps the list of cloud model providers, which all tenants share, and lets the operator edit,
 * switch and test them. `firstProvider` picks the one that other modules use, so a change of
 * priority or of the enabled flag takes effect at the next pick. The records found in the book are
 * changed in place. Whether a key counts as present depends only on the stored mask.
 */
import type { LlmProvider } from '../../src/core/records/llm'
import type { Call } from '../core/call'
import {
  untrimmedText,
  flag,
  matching,
  optional,
  withMessage,
  text,
  integer,
  yesNo,
  type Reader,
} from '../core/input'
import { recordFrom } from '../core/lists'
import { refuse } from '../core/refusal'
import { platformWide, records, type ScopeOrCall } from '../core/world'

/** Only the masked API key is stored. No request leaves the machine, so the key itself isn't needed. */
type StoredProvider = Omit<LlmProvider, 'hasKey' | 'simulated'>

/**
 * Code, name, vendor, model, context window in tokens, input and output price (yuan per 1000 tokens), remark.
 */
type Line = [string, string, string, string, number, number, number, string]

/**
 * The order matters: the position gives each provider its id and its priority, so the first line
 * has id 1 and priority 10, the second id 2 and priority 20.
 */
const LINES: Line[] = [
  ['DOUBAO', '豆包', '火山方舟', 'doubao-pro-32k', 32_768, 0.0008, 0.002, '首选；原密钥到期后已清空，待续费'],
  ['QWEN', '通义千问', '通义', 'qwen-plus', 131_072, 0.0008, 0.002, '长文本行程方案备用'],
  ['DEEPSEEK', 'DeepSeek', '深度求索', 'deepseek-chat', 65_536, 0.002, 0.008, '样本蒸馏质量较好'],
  ['HUNYUAN', '腾讯混元', '腾讯', 'hunyuan-standard', 32_000, 0.0008, 0.002, ''],
]

export const providers = platformWide(
  records<StoredProvider>(
    'id',
    () =>
      LINES.map(([code, name, vendor, modelName, contextWindow, inputPrice, outputPrice, remark], index) => ({
        id: index + 1,
        providerCode: code,
        providerName: name,
        vendor,
        apiStyle: '对话补全接口',
        baseUrl: `https://${code.toLowerCase()}.example.com/v1`,
        modelName,
        priority: (index + 1) * 10,
        contextWindow,
        inputPrice,
        outputPrice,
        enabled: code === 'HUNYUAN' ? 0 : 1,
        remark,
      })),
    '服务商不存在',
  ),
)

/** The provider that requests go to: the enabled one with the lowest priority number. */
export const firstProvider = (scopeOrCall: ScopeOrCall): StoredProvider =>
  providers(scopeOrCall)
    .where(({ enabled }) => enabled === 1)
    .sort((a, b) => a.priority - b.priority)[0] ?? refuse('没有启用的大模型服务商，请先启用一家')

/**
 * `hasKey` and `simulated` are derived at each reading and are always opposites, so they can't
 * drift from the stored mask.
 */
export const listProviders = (call: Call): LlmProvider[] =>
  providers(call)
    .all()
    .map((provider) => ({
      ...provider,
      hasKey: !!provider.apiKeyMasked,
      simulated: !provider.apiKeyMasked,
    }))

/**
 * A key of 12 characters shows its first three and last four, which leaves five hidden. Shorter
 * keys show nothing, as too little would stay hidden. The number of stars is fixed and doesn't
 * tell the length.
 */
const maskOf = (key: string) => (key.length < 12 ? '******' : `${key.slice(0, 3)}******${key.slice(-4)}`)

/** The form sends a number, or a text when the price was edited. */
const price: Reader<number> = (value) => {
  // Blank text isn't converted, since `Number('')` would turn an emptied field into a price of 0.
  // It stays a string and is refused below.
  const number = typeof value === 'string' && value.trim() ? Number(value) : value
  // Text such as "abc" becomes NaN, which fails these comparisons and is refused as well.
  return typeof number === 'number' && number >= 0 && number < 1000
    ? number
    : refuse('单价应为不小于 0 的数字，单位为元/千 token')
}

/** Clears the last test, which isn't valid for another key, address or model. */
const UNTESTED = { lastTestTime: undefined, lastTestOk: undefined, lastTestMs: undefined }

export function saveProvider(call: Call): void {
  const provider = recordFrom(providers, call)
  // A request to clear the key does nothing else: other fields sent with it are ignored.
  if (call.read({ clearKey: optional(yesNo) }).clearKey) {
    Object.assign(provider, { apiKeyMasked: undefined, ...UNTESTED })
    return
  }
  // The key is split off from the other fields so that the assignment below can't store it in
  // plain form.
  const { apiKey, ...fields } = call.read({
    providerName: withMessage('请填写服务商名称，最多 40 个字', text(40)),
    baseUrl: withMessage('接口基址应以 http:// 或 https:// 开头', matching(/^https?:\/\/[^\s/]\S{0,200}$/)),
    modelName: withMessage('请填写模型名', text(80)),
    priority: withMessage('优先级应为 1 到 999 的整数', integer(1, 999)),
    inputPrice: price,
    outputPrice: price,
    remark: optional(withMessage('备注最多 200 个字', text(200)), ''),
    apiKey: optional(withMessage('密钥最多 300 个字符', untrimmedText(1, 300))),
  })
  // The old values have to be read before the new fields are assigned, or no change would be
  // noticed.
  const { baseUrl, modelName } = provider
  // A new name, price, priority or remark keeps the last test result.
  const isOtherConnection = !!apiKey || fields.baseUrl !== baseUrl || fields.modelName !== modelName
  if (isOtherConnection) {
    Object.assign(provider, UNTESTED)
  }
  Object.assign(provider, fields)
  // Without a new key in the request, the stored mask stays.
  if (apiKey) provider.apiKeyMasked = maskOf(apiKey)
}

export function toggleProvider(call: Call): void {
  // With every provider disabled, `firstProvider` refuses, and so do the requests that need a
  // cloud provider.
  recordFrom(providers, call).enabled = call.read({ enabled: flag }).enabled
}

export function testProvider(call: Call): { ok: boolean; message: string } {
  const provider = recordFrom(providers, call)
  // The test passes only without a key, in simulated mode. A stored key can't be verified here, so
  // the result is recorded as failed.
  const ok = !provider.apiKeyMasked
  Object.assign(provider, { lastTestTime: call.scope.time(), lastTestOk: ok ? 1 : 0, lastTestMs: 1 })
  return ok
    ? { ok, message: `${provider.providerName}：模拟模式链路正常，未发起真实调用` }
    : { ok, message: `${provider.providerName}：演示服务不向外发起连接，密钥未经验证` }
}
