/*
 * Feeds rows directly to `offeredSkins` and `themedSkins`, without a request, and checks the
 * resulting skins and the style variables made from them. The colour helpers below them are tested
 * first.
 */
import { describe, expect, it } from 'vitest'
import type { OfferedSkin, VisitorTheme } from '@/core/records/ec/appearance'
import { mixColor } from '@/core/visitorApp/shades'
import { offeredSkins, themedSkins } from './serviceSkins'
import { BUILTIN_SKINS, rgbaOf, styleVariables, type SkinStyle } from './skins'

const NATURE = BUILTIN_SKINS.get('NATURE')!

/**
 * Returns the first skin of the map. The row needs a code, because rows without one are skipped
 * and the result would be undefined.
 */
const offered = (row: Partial<OfferedSkin>) =>
  offeredSkins([row as OfferedSkin])
    .values()
    .next().value!
const themed = (...rows: Partial<VisitorTheme>[]) => themedSkins(rows as VisitorTheme[])

// A negative amount darkens: red 2E is 46, and 46 × 0.62 rounds to 29, or 1d. A positive one moves
// towards white. The last two inputs count as invalid and give fixed colours; the short `#fff` is
// one of them.
it.each([
  ['#2E8B6F', -0.38, '#1d5645'],
  ['2E8B6F', -0.55, '#153f32'],
  [' #2E8B6F ', 0.18, '#54a089'],
  ['#2E8B6F', 0.22, '#5ca58f'],
  ['teal', 0.2, '#4aa88a'],
  ['#fff', -0.2, '#1f5f4a'],
])('mixColor of %s by %d is %s', (colour, amount, expected) => {
  expect(mixColor(colour, amount)).toBe(expected)
})

it.each([
  ['#C23A2B', 'rgba(194,58,43,0.5)'],
  ['var(--x)', 'rgba(46,139,111,0.5)'],
])('rgbaOf adds an opacity to %s', (colour, expected) => {
  expect(rgbaOf(colour, 0.5)).toBe(expected)
})

describe('offeredSkins', () => {
  // Also covers the trimmed code, the added "#" and the empty name, which leaves the built-in name
  // in place.
  it('changes the colours of a built-in skin, but keeps its gradients', () => {
    expect(offered({ code: ' NATURE ', primary: '0D7C86', name: '' })).toMatchObject({
      name: '自然风光',
      primary: '#0D7C86',
      headerBg: NATURE.headerBg,
    })
  })

  it.each([
    [{ primary: 'abc123' }, { primary: '#abc123', accent: '#A8D5BA', name: '自定义皮肤' }],
    [
      { primary: 'red;}', secondary: '#123456' },
      { primary: '#2E8B6F', accent: '#123456' },
    ],
  ])('creates a skin from two colours, and ignores invalid ones: %o', (row, expected) => {
    // Plain objects inherit a property named `constructor`. The lookup must not find it, so that
    // the row becomes a custom skin.
    expect(offered({ code: 'constructor', ...row })).toMatchObject(expected)
  })
})

describe('themedSkins', () => {
  it('ignores themes without a built-in skin', () => {
    // Themes don't go through `currentCode`, so the old code `GUOCHAO` finds no skin here.
    expect([...themed({ themeCode: 'GUOCHAO' }, { name: '生态绿' }, { themeCode: 'NATURE' }).keys()]).toEqual(
      ['NATURE'],
    )
  })

  it('applies several themes in turn, and ignores invalid variables', () => {
    // Each row starts from the result of the row before, so the name and radius of the first
    // survive. Broken JSON and an array both leave the variables as they are.
    const skin = themed(
      { themeCode: 'NATURE', themeName: '山野（默认）', cssVarsJson: '{"--ec-radius":"4px","--a":1}' },
      { themeCode: 'NATURE', primaryColor: '#123456', cssVarsJson: '{' },
      { themeCode: 'NATURE', cssVarsJson: '["--b"]' },
    ).get('NATURE')!
    expect(skin).toMatchObject({ name: '山野', primary: '#123456', radius: '4px' })
    expect(skin.extraVars).toEqual({ '--ec-radius': '4px', '--a': 1 })
  })
})

// The limit is 180. `#FF9F43` has a brightness of about 178 and keeps its light text; `#F6E9B0`
// has about 231. The bright theme keeps the gradients of `NATURE`, which don't contain the new
// colour, so only the text on the main colour changes.
it.each<[string, SkinStyle | undefined, string[]]>([
  ['no background of a built-in skin', offered({ code: 'CARTOON', primary: '#FF9F43' }), []],
  [
    'all backgrounds of a bright custom skin',
    offered({ code: 'A', primary: '#F6E9B0' }),
    ['primary', 'brand', 'bg'],
  ],
  [
    'only the main colour of a bright theme',
    themed({ themeCode: 'NATURE', primaryColor: '#F6E9B0' }).get('NATURE'),
    ['primary'],
  ],
])('styleVariables makes text dark on %s', (_, skin, backgrounds) => {
  const variables = styleVariables(skin!)
  const isDark = (background: string) => variables[`--ec-on-${background}`] === 'var(--ink)'
  expect(['primary', 'brand', 'bg'].filter(isDark)).toEqual(backgrounds)
})

it('styleVariables returns only variables, and no other styles of a skin', () => {
  // `position` and `backgroundImage` lack the leading dashes. `--odd` has an object as its value,
  // and `String` would throw on it because its `toString` is no function.
  const skin: SkinStyle = {
    ...NATURE,
    bgImage: '/a.png"); color: red; x: url("',
    extraVars: {
      '--ec-accent': '#000',
      position: 'fixed',
      backgroundImage: 'url(//elsewhere)',
      '--odd': { toString: 'x' },
    },
  }
  const variables = styleVariables(skin)
  expect(Object.keys(variables).filter((name) => !name.startsWith('--ec-'))).toEqual([])
  // Extra variables are written last, so they replace the skin's own.
  expect(variables['--ec-accent']).toBe('#000')
  // The quotes are escaped, so the whole text stays inside one `url()`.
  expect(variables['--ec-skin-bg']).toBe('url("/a.png\\"); color: red; x: url(\\"")')
})
