/*
 * Formats a position for display: 121.938 becomes `121.94`, a missing coordinate `NO_VALUE`.
 */
import { NO_VALUE } from '@/core/lib/money'
import type { PlaceInfo } from './useLocationWeather'

const degrees = (value?: number) => value?.toFixed(2) ?? NO_VALUE

export const coordinatesOf = ({ lng, lat }: PlaceInfo) => `经度 ${degrees(lng)} · 纬度 ${degrees(lat)}`
