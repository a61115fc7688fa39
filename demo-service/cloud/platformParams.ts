import type { PlatformParam } from '../../src/core/records/cloud'
import type { Call } from '../core/call'
import { saying, text, whole } from '../core/input'
import { named } from '../core/kept'
import { platformWide, records, type Place } from '../core/world'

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

type KeptParam = Omit<PlatformParam, 'isDefault'>

/** What the operator sets for all tenants. */
const params = platformWide(
  records<KeptParam>(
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

export const paramOf = (place: Place, key: keyof typeof PARAMS): string => params(place).get(key).configValue

export const showParams = (call: Call): PlatformParam[] =>
  params(call)
    .all()
    .map((param) => ({ ...param, isDefault: param.configValue === param.defaultValue }))

export function changeParam(call: Call): void {
  const param = named(params, call)
  const { minValue: least, maxValue: most } = param
  const value =
    param.valueType === 'int'
      ? saying(`${param.configName}应为 ${least} 到 ${most} 的整数`, whole(least, most))
      : saying(`${param.configName}应为 1 到 12 个字`, text(12))
  param.configValue = String(call.read<{ configValue: string | number }>({ configValue: value }).configValue)
}

export function resetParam(call: Call): void {
  const param = named(params, call)
  param.configValue = param.defaultValue
}
