/*
 * Answers forecast and place name requests from local calculations. Both handlers share a wrapper
 * that reads the coordinates, passes them on and sends the result as plain JSON. The forecast
 * takes its days from the call's clock and its values from the climate functions, so equal days
 * and places give equal weather.
 */
import { guests, type Area } from '../core/access'
import { fileCall, FileReply, type Call } from '../core/call'
import type { Coordinates } from '../core/distance'
import { integer } from '../core/input'
import { latitude, longitude } from '../ec/merchants/shopFields'
import { temperatureAt, weatherOn } from './climate'
import { OUTSIDE_PATH } from './outsidePath'
import { placeAt } from './placeNames'

/*
 * Simulates the external services for weather and place names, in their response formats and without an envelope.
 * No request leaves the machine.
 */
const simulatedService = (answer: (place: Coordinates, call: Call) => unknown) =>
  guests(
    fileCall(
      (call) =>
        new FileReply(JSON.stringify(answer(call.read({ latitude, longitude }), call)), 'application/json'),
    ),
  )

function forecast(place: Coordinates, { scope, read }: Call) {
  const { forecast_days: count } = read({ forecast_days: integer(1, 16) })
  const days = Array.from({ length: count }, (_, offset) => scope.day(offset))
  const weather = days.map((day) => weatherOn(day, place))
  // The first day is today. It exists because count is at least 1.
  const { code, humidity, wind } = weather[0]!
  const temperature = temperatureAt(new Date(scope.now()).getHours(), weather[0]!)
  // With 25 °C, humidity 60 and wind 8, it feels like 25 + 3 - 1 = 27 °C. With 10 °C and the same
  // wind, humidity is left out and the result is 9 °C.
  return {
    current: {
      weather_code: code,
      temperature_2m: temperature,
      // Humidity only matters when it is warm.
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

/**
 * A place that is too far from the listed ones gives empty strings rather than an error, and the
 * response keeps its shape.
 */
function placeName(place: Coordinates) {
  const { province = '', city = '', locality = '' } = placeAt(place) ?? {}
  return { principalSubdivision: province, city, locality, localityInfo: { informative: [] } }
}

export const weatherArea: Area = {
  [`GET ${OUTSIDE_PATH}/v1/forecast`]: simulatedService(forecast),
  [`GET ${OUTSIDE_PATH}/data/reverse-geocode-client`]: simulatedService(placeName),
}
