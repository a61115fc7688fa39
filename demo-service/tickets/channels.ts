import { SALE_CHANNELS as FILTER_CHANNELS } from '../../src/core/records/orders'
import { OTA_CHANNEL_CODES } from '../../src/core/records/otaChannels'
import type { ChannelOptions } from '../../src/core/records/tickets'
import { perScope, type Scope } from '../core/world'
import { openOtaCodes } from '../otaChannels/otaBook'

/**
 * The sales channels, by the codes that ticket types, release plans and orders use. The codes of external platforms
 * begin with "ota_".
 */
export const SALE_CHANNELS: Record<string, string> = {
  ...FILTER_CHANNELS,
  ...OTA_CHANNEL_CODES,
  handheld: '手持机',
}

/** Whether a channel is an external platform and not one of the park's own channels. */
export const isOta = (code: string): boolean => code.startsWith('ota_')

const channelsByArea = perScope(
  (scope) =>
    new Map<number, Set<string>>(
      scope.isSeeded
        ? [
            [1, new Set(['window', 'self_kiosk', 'self', 'handheld', 'dist', 'ota_meituan'])],
            [2, new Set(['window', 'self', 'handheld'])],
          ]
        : [],
    ),
)

/** The channels in which an area may sell. A new area starts with all of the park's own channels. */
export function authorisedChannels(scope: Scope, scenicId: number): Set<string> {
  const areas = channelsByArea(scope)
  let codes = areas.get(scenicId)
  if (!codes) {
    codes = new Set(Object.keys(SALE_CHANNELS).filter((code) => !isOta(code)))
    areas.set(scenicId, codes)
  }
  return codes
}

export const channelName = (code: string): string => SALE_CHANNELS[code] ?? code

/** The channels that can be selected for an area: the park's own ones and the enabled external platforms. */
export function channelOptionsFor(scope: Scope, scenicId: number): ChannelOptions {
  const codes = authorisedChannels(scope, scenicId)
  const options = Object.entries(SALE_CHANNELS).map(([channelCode, name]) => ({
    channelCode,
    channelName: name,
    authorized: codes.has(channelCode),
  }))
  return {
    own: options.filter(({ channelCode }) => !isOta(channelCode)),
    ota: options.filter(({ channelCode }) => isOta(channelCode) && openOtaCodes(scope).has(channelCode)),
  }
}
