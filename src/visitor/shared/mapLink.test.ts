/*
 * Takes the link apart with URL, so the expected values are plain text and the order and escaping
 * of the parameters don't matter.
 */
import { expect, it } from 'vitest'
import { mapLink } from './mapLink'

it('mapLink returns a link only if both coordinates are known', () => {
  const shop = { name: '鲜&味 铺', longitude: 121.9412, latitude: 30.1287 }
  const { origin, pathname, searchParams } = new URL(mapLink('https://map.example', shop)!)
  expect(origin + pathname).toBe('https://map.example/marker')
  expect(Object.fromEntries(searchParams)).toEqual({
    position: '121.9412,30.1287',
    name: '鲜&味 铺',
    src: 'ticket-platform',
    coordinate: 'gaode',
  })
  expect(mapLink('https://map.example', { ...shop, latitude: undefined })).toBeUndefined()
  // A latitude of 0 still gives a link. URLSearchParams writes the comma as %2C.
  expect(mapLink('https://map.example', { ...shop, latitude: 0 })).toContain('121.9412%2C0')
})
