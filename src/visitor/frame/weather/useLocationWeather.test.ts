/*
 * Tests where the visitor's place comes from, and what is shown when the forecast fails. `enter`
 * mounts the composable with a fake geolocation, whose answer each test chooses, and a demo
 * service as the network. Tests then send positions through the device or through `app:location`
 * events, and count the network calls to see whether the weather was loaded again.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest'
import { createDemoService } from '#demo/index'
import { connect, waitFor } from '#testing'
import { mountComposable } from '#testing/mountComposable'
import type { Position } from '@/core/lib/shell'
import { useLocationWeather } from './useLocationWeather'

const PARK = { name: '澄湾', lng: 121.94, lat: 30.13 }
const BEIJING = { lng: 116.4123, lat: 39.9067 }
const CHENGDU = { lng: 104.0665, lat: 30.5723 }
const FORECAST = '/api/v1/outside/v1/forecast'

type Answer = (found: PositionCallback, refused: PositionErrorCallback) => void

const foundAt = ({ lng, lat }: Position) =>
  ({ coords: { longitude: lng, latitude: lat } }) as GeolocationPosition
const refuse: Answer = (_found, refused) => refused({} as GeolocationPositionError)

const moveApp = (detail: unknown) => window.dispatchEvent(new CustomEvent('app:location', { detail }))

/**
 * Pass the same network twice to see what a second visit loads. Unmounting and restoring the
 * device happen when the test ends.
 */
function enter(answer: Answer, network = connect(createDemoService())) {
  const device = vi
    .spyOn(navigator, 'geolocation', 'get')
    .mockReturnValue({ getCurrentPosition: answer } as unknown as Geolocation)
  const { used: weather, leave } = mountComposable(() => useLocationWeather(PARK))
  onTestFinished(() => {
    leave()
    device.mockRestore()
  })
  return { weather, network }
}

describe('the place', () => {
  it('has the exact coordinates of the device', async () => {
    const { weather } = enter((found) => found(foundAt(BEIJING)))
    // The park's name is shown until the first reply arrives.
    expect(weather.addrText.value).toBe('澄湾')
    await waitFor(() => expect(weather.addrText.value).toBe('北京市 东城区'))
    expect(weather.city.value).toMatchObject(BEIJING)
    expect(weather.week.value).toHaveLength(7)
  })

  it('is the park until the visitor allows the browser to read the position', async () => {
    vi.useFakeTimers()
    // Keeps the success callback, so that the test decides when the visitor agrees.
    let sendPosition: PositionCallback = () => {}
    const { weather } = enter((answer) => (sendPosition = answer))
    // Just below the limit of 5000 ms. The next step passes it, at 5100.
    await vi.advanceTimersByTimeAsync(4900)
    expect(weather.located.value).toBe(false)
    await vi.advanceTimersByTimeAsync(200)
    vi.useRealTimers()
    await waitFor(() => expect(weather.addrText.value).toBe('浙江省 宁波市 澄湾镇'))
    sendPosition(foundAt(CHENGDU))
    await waitFor(() => expect(weather.addrText.value).toBe('四川省 成都市 锦江区'))
  })

  it('follows the native app, and ignores a late reply for an earlier position', async () => {
    const { weather, network } = enter(refuse)
    await waitFor(() => expect(weather.located.value).toBe(true))

    let answerLate = () => {}
    // Holds back the forecast for Beijing until `answerLate` is called.
    const undo = network.intercept(FORECAST, async (pass) => {
      await new Promise<void>((resolve) => (answerLate = resolve))
      return pass()
    })
    moveApp(BEIJING)
    // The first call was for the park, the second is for Beijing. The hold must not be removed
    // before that one is caught.
    await waitFor(() => expect(network.calls.filter((call) => call.includes(FORECAST))).toHaveLength(2))
    undo()
    // The app may send the position as an object or as JSON text.
    moveApp(JSON.stringify(CHENGDU))
    await waitFor(() => expect(weather.city.value).toMatchObject({ ...CHENGDU, source: 'app' }))
    answerLate()
    // The key holds Beijing's coordinates, rounded to two decimals. Once it exists, the late reply
    // has been handled, so the next check can't pass merely because the reply is still on its way.
    await waitFor(() => expect(localStorage.getItem('tp_weather_116.41_39.91')).toBeTruthy())
    expect(weather.city.value).toMatchObject(CHENGDU)

    const calls = network.calls.length
    // 0.0015 degrees is below the limit of 0.002 on both axes. Neither this move nor the two
    // unusable positions may cause a request.
    moveApp({ lng: CHENGDU.lng + 0.0015, lat: CHENGDU.lat + 0.0015 })
    moveApp({ lng: 0, lat: 0 })
    moveApp('[')
    expect(network.calls).toHaveLength(calls)
    expect(weather.city.value).toMatchObject(CHENGDU)
  })
})

// The reply with status 500 has a valid temperature, so the body alone doesn't show that it
// failed.
it.each([
  ['no connection', () => Promise.reject(new TypeError('no connection'))],
  ['an error', async () => Response.json({ current: { temperature_2m: 3 } }, { status: 500 })],
  ['a web page', async () => new Response('<html>')],
  ['null', async () => Response.json(null)],
  ['no temperature', async () => Response.json({ current: { temperature_2m: 'warm' } })],
])(
  'useLocationWeather returns the static weather, and stores it, when the forecast is %s',
  async (_case, act) => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
    onTestFinished(() => warn.mockRestore())
    const network = connect(createDemoService())
    network.intercept(FORECAST, act)
    const { weather } = enter(refuse, network)
    await waitFor(() => expect(weather.tempText.value).toBe('28°C'))
    expect(weather.week.value).toEqual([])
    expect(weather.addrText.value).toBe('浙江省 宁波市 澄湾镇')

    const calls = network.calls.length
    // The second visit must find everything in storage, without a single new request.
    const { weather: again } = enter(refuse, network)
    await waitFor(() => expect(again.tempText.value).toBe('28°C'))
    expect(network.calls).toHaveLength(calls)
  },
)
