/*
 * Keeps the settings that the operator can change for the whole platform, and hands them to other
 * modules through `paramOf`. Each record starts as a copy of its definition with the default as
 * current value. Changing or resetting touches only that value, so the default stays available for
 * comparison.
 */
import type { PlatformParam } from '../../src/core/records/cloud'
import type { Call } from '../core/call'
import { withMessage, text, integer } from '../core/input'
import { recordFrom } from '../core/lists'
import { platformWide, records, type ScopeOrCall } from '../core/world'

const PARAMS = {
  'scenic.max': {
    configName: '每个租户的景区数上限',
    valueType: 'int',
    minValue: 1,
    maxValue: 50,
    defaultValue: '3',
    remark: '租户在景区档案页最多可有几家景区',
  },
  'sms.sign': {
    configName: '短信签名',
    valueType: 'string',
    defaultValue: '岚峰游途',
    remark: '验证码短信以它开头，最多 12 个字',
  },
} as const

type StoredParam = Omit<PlatformParam, 'isDefault'>

/** Parameters that the operator sets for all tenants. */
const params = platformWide(
  records<StoredParam>(
    'configKey',
    () =>
      Object.entries(PARAMS).map(([configKey, param]) => ({
        ...param,
        configKey,
        configValue: param.defaultValue,
      })),
    '参数不存在',
  ),
)

/**
 * The value is always text, also for numeric parameters, so a caller that needs a number has to
 * convert it.
 */
export const paramOf = (scopeOrCall: ScopeOrCall, key: keyof typeof PARAMS): string =>
  params(scopeOrCall).get(key).configValue

/**
 * A parameter that was set to its default by hand also counts as default.
 */
export const listParams = (call: Call): PlatformParam[] =>
  params(call)
    .all()
    .map((param) => ({ ...param, isDefault: param.configValue === param.defaultValue }))

export function changeParam(call: Call): void {
  const param = recordFrom(params, call)
  const { minValue: min, maxValue: max } = param
  // The rule follows the type of the stored parameter, so its limits and name also appear in the
  // message.
  const value =
    param.valueType === 'int'
      ? withMessage(`${param.configName}应为 ${min} 到 ${max} 的整数`, integer(min, max))
      : withMessage(`${param.configName}应为 1 到 12 个字`, text(12))
  // An integer arrives as a number and is stored as text: 5 becomes "5", which can be compared
  // with the default.
  param.configValue = String(call.read<{ configValue: string | number }>({ configValue: value }).configValue)
}

export function resetParam(call: Call): void {
  const param = recordFrom(params, call)
  param.configValue = param.defaultValue
}
