import { guests, type Area } from '../core/access'
import { fileCall, FileReply, type Call } from '../core/call'
import type { Spot } from '../core/distance'
import { whole } from '../core/input'
import { latitude, longitude } from '../ec/merchants/shopFields'
import { temperatureAt, weatherOn } from './climate'
import { OUTSIDE_PATH } from './outsidePath'
import { placeAt } from './placeNames'

/*
 * Answers in place of the outside hosts that know the weather and the names of places, in their own words
 * and without an envelope. No call leaves the machine.
 */
const outside = (answer: (spot: Spot, call: Call) => unknown) =>
  guests(
    fileCall(
      (call) =>
        new FileReply(JSON.stringify(answer(call.read({ latitude, longitude }), call)), 'application/json'),
    ),
  )

function forecast(place: Spot, { scope, read }: Call) {
  const { forecast_days: count } = read({ forecast_days: whole(1, 16) })
  const days = Array.from({ length: count }, (_, offset) => scope.day(offset))
  const weather = days.map((day) => weatherOn(day, place))
  const { code, humidity, wind } = weather[0]!
  const temperature = temperatureAt(new Date(scope.now()).getHours(), weather[0]!)
  return {
    current: {
      weather_code: code,
      temperature_2m: temperature,
      // Damp air weighs only when it is warm.
      apparent_temperature: temperature + (temperature > 20 ? humidity / 20 : 0) - wind / 8,
      relative_humidity_2m: humidity,
      wind_speed_10m: wind,
    },
    daily: {
      time: days,
      weather_code: weather.map((day) => day.code),
      temperature_2m_max: weather.map((day) => day.high),
      temperature_2m_min: weather.map((day) => day.low),
    },
  }
}

function placeName(spot: Spot) {
  const { province = '', city = '', locality = '' } = placeAt(spot) ?? {}
  return { principalSubdivision: province, city, locality, localityInfo: { informative: [] } }
}

export const weatherArea: Area = {
  [`GET ${OUTSIDE_PATH}/v1/forecast`]: outside(forecast),
  [`GET ${OUTSIDE_PATH}/data/reverse-geocode-client`]: outside(placeName),
}
