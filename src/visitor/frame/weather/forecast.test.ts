/*
 * Checks the steps that turn replies into what is shown, without any request: comfort level,
 * forecast figures, scene and place name.
 */
import { expect, it } from 'vitest'
import { comfortIndex, parseForecast } from './forecast'
import { nameFrom } from './placeNames'
import { sceneOfCode } from './scenes'

// The first row lies exactly on the upper limits of level 5, which still count. The second relies
// on the defaults of 60 % and 10 km/h.
it.each([
  [26, 70, 25, 5],
  [20, undefined, undefined, 5],
  [22, 70, 26, 4],
  [22, 75, 10, 4],
  [22, 85, 10, 3],
  [32, 50, 10, 3],
  [35, 50, 10, 2],
  [4, 50, 10, 1],
])('comfortIndex of %s °C, %s %% and %s km/h is %s', (apparent, humidity, wind, level) => {
  expect(comfortIndex(apparent, humidity, wind).level).toBe(level)
})

it('parseForecast marks missing values', () => {
  const { today, week } = parseForecast({
    current: { temperature_2m: -0.5, weather_code: 4711 },
    daily: { time: ['2027-01-15'], temperature_2m_max: [2.5] },
  })
  expect(today).toMatchObject({ text: '—', icon: '🌡️', apparent: '—', humidity: '—', wind: '—' })
  // -0.5 rounds to -0, which `toBe(0)` would reject; as text it is `0`.
  expect(`${today.temp}`).toBe('0')
  expect(week).toEqual([{ date: '2027-01-15', text: '—', icon: '🌡️', hi: 3, lo: '—' }])
})

// A missing code gives `sunny`, but an unlisted one such as 100 gives `cloudy`. Codes may be text.
it.each([
  [undefined, 'sunny'],
  ['', 'sunny'],
  [1, 'sunny'],
  [2, 'cloudy'],
  [100, 'cloudy'],
  [48, 'mist'],
  [82, 'rain'],
  [86, 'snow'],
  ['96', 'thunder'],
])('sceneOfCode of %s is %s', (code, scene) => {
  expect(sceneOfCode(code)).toBe(scene)
})

// The second row has the same province and city, which must appear once.
it.each([
  [{ principalSubdivision: '浙江省', city: '宁波市', locality: '澄湾镇' }, '浙江省 宁波市 澄湾镇', '宁波市'],
  [{ principalSubdivision: '上海市', city: '上海市', locality: '黄浦区' }, '上海市 黄浦区', '上海市'],
  [
    { principalSubdivision: '浙江省', localityInfo: { informative: [{ name: '东海' }] } },
    '浙江省 东海',
    '浙江省',
  ],
  [{}, '当前位置', ''],
])('nameFrom joins the parts of a place, each once: %o', (reply, name, district) => {
  expect(nameFrom(reply)).toMatchObject({ name, full: name, district })
})
