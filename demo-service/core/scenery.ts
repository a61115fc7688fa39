/*
 * Serves generated SVG landscapes to guests, in place of stored photos. `sceneryOf` builds the
 * address for a name, and the route draws the picture from that name on each request, so nothing
 * is kept.
 */
import { guests, type Area } from './access'
import { fileCall, FileReply } from './call'
import { createDice } from './dice'

/** The address of a generated landscape picture, used in place of photos. */
export const sceneryOf = (name: string): string => `/api/v1/files/scenery/${encodeURIComponent(name)}`

/** Hills, sea and a sun as SVG. The same name always gives the same picture. */
function landscapeSvg(name: string): string {
  // Folds the name into a 32-bit seed: "a" gives 7 * 31 + 97 = 314. All later draws use this one
  // dice, so adding or moving a draw alters existing pictures.
  const dice = createDice([...name].reduce((sum, letter) => sum * 31 + letter.charCodeAt(0), 7) | 0)
  const hue = 150 + dice.below(90)
  const evening = dice.chance(0.35)
  const sky = evening ? `hsl(${20 + dice.below(20)} 80% 74%)` : `hsl(${hue + 20} 55% 82%)`
  // SVG's y grows downwards, so the ridges at 120, 160 and 205 run from back to front, each
  // darker.
  const ridge = (height: number, light: number) => {
    const points = Array.from({ length: 9 }, (_, index) => `${index * 50},${height + dice.below(46)}`)
    return `<polygon points="0,300 ${points.join(' ')} 400,300" fill="hsl(${hue} 38% ${light}%)"/>`
  }
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 300" preserveAspectRatio="xMidYMid slice">
<rect width="400" height="300" fill="${sky}"/>
<circle cx="${80 + dice.below(240)}" cy="${60 + dice.below(40)}" r="${18 + dice.below(14)}" fill="${evening ? '#fff1cf' : '#fffbe8'}"/>
${ridge(120, 62)}${ridge(160, 48)}${ridge(205, 34)}
<rect y="262" width="400" height="38" fill="hsl(${hue + 15} 45% 58%)" opacity=".85"/></svg>`
}

export const sceneryArea: Area = {
  'GET /api/v1/files/scenery/{name}': guests(
    fileCall(({ params }) => new FileReply(landscapeSvg(params.name!), 'image/svg+xml')),
  ),
}
