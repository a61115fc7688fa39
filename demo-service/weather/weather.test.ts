/*
 * Checks that the simulated weather is consistent: between forecasts asked for on different days,
 * and between the forecast and the endpoint that kiosks use. Each test passes its own clock to the
 * service.
 */
import { expect, it } from 'vitest'
import { createDemoService } from '#demo/index'

const PARK = 'latitude=30.13&longitude=121.94'

it('forecasts the same weather for a place and day in every request', async () => {
  const forecastAt = async (time: string) => {
    const { fetch } = createDemoService({ now: () => Date.parse(time) })
    const reply = await fetch(
      new Request(`http://localhost/api/v1/outside/v1/forecast?${PARK}&forecast_days=7`),
    )
    return reply.json()
  }
  const { daily } = await forecastAt('2027-01-14T16:30Z') // 00:30 on January 15 in the park.
  expect(daily.time).toHaveLength(7)
  expect(daily.time[0]).toBe('2027-01-15')
  // This is 07:00 on January 16 in the park, so this forecast begins one day later. Its first six
  // days must equal days two to seven of the first one.
  const nextDay = await forecastAt('2027-01-15T23:00Z')
  expect(nextDay.daily.weather_code.slice(0, 6)).toEqual(daily.weather_code.slice(1))
  expect(nextDay.daily.temperature_2m_max[0]).toBe(daily.temperature_2m_max[1])
})

it('shows kiosks the same weather as the forecast on every day of the year', async () => {
  let now = Date.parse('2027-01-01T12:00+08:00')
  const { fetch } = createDemoService({ now: () => now })
  const ask = async (path: string) => (await fetch(new Request(`http://localhost/api/v1/${path}`))).json()
  // Adds 24 hours per round, so the clock stays at noon in the park.
  for (let day = 0; day < 365; day++, now += 86_400_000) {
    const { current } = await ask(`outside/v1/forecast?${PARK}&forecast_days=1`)
    expect((await ask('weather/current')).data).toMatchObject({
      temp: current.temperature_2m,
      text: expect.stringMatching(current.weather_code > 50 ? /雨|雪/ : /晴|云|阴|雾/),
    })
  }
})
