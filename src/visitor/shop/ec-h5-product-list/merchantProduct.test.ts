import { expect, it } from 'vitest'
import { hotScore, mapLink } from './merchantProduct'

it('weighs sales above views', () => {
  const product = { productId: 1, productName: '', minPriceYuan: 1 }
  expect(hotScore({ ...product, salesCount: 10, viewCount: 7 })).toBe(37)
  expect(hotScore(product)).toBe(0)
})

it('leads to a merchant on the map only by both coordinates', () => {
  const merchant = { merchantName: '鲜&味 铺', longitude: 121.9412, latitude: 30.1287 }
  const { origin, pathname, searchParams } = new URL(mapLink('https://map.example', merchant)!)
  expect(origin + pathname).toBe('https://map.example/marker')
  expect(Object.fromEntries(searchParams)).toEqual({
    position: '121.9412,30.1287',
    name: '鲜&味 铺',
    src: 'ticket-platform',
    coordinate: 'gaode',
  })
  expect(mapLink('https://map.example', { ...merchant, latitude: undefined })).toBeUndefined()
})
