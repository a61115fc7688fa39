import { expect, it } from 'vitest'
import { createDemoService } from '#demo/index'

const PARK = 'latitude=30.13&longitude=121.94'

it('forecasts the same weather for a place and a day, whoever asks and when', async () => {
  const forecastAt = async (time: string) => {
    const { fetch } = createDemoService({ now: () => Date.parse(time) })
    const reply = await fetch(
      new Request(`http://localhost/api/v1/outside/v1/forecast?${PARK}&forecast_days=7`),
    )
    return reply.json()
  }
  const { daily } = await forecastAt('2027-01-14T16:30Z') // The park's day has begun already.
  expect(daily.time).toHaveLength(7)
  expect(daily.time[0]).toBe('2027-01-15')
  const nextDay = await forecastAt('2027-01-15T23:00Z')
  expect(nextDay.daily.weather_code.slice(0, 6)).toEqual(daily.weather_code.slice(1))
  expect(nextDay.daily.temperature_2m_max[0]).toBe(daily.temperature_2m_max[1])
})
