import type { Coordinates } from '../core/distance'

interface Place extends Coordinates {
  province: string
  city: string
  locality: string
}

/** The park, and cities from which many visitors come. */
const PLACES: Place[] = [
  { latitude: 30.13, longitude: 121.94, province: '浙江省', city: '宁波市', locality: '澄湾镇' },
  { latitude: 29.87, longitude: 121.55, province: '浙江省', city: '宁波市', locality: '海曙区' },
  { latitude: 30.27, longitude: 120.15, province: '浙江省', city: '杭州市', locality: '西湖区' },
  { latitude: 31.23, longitude: 121.47, province: '上海市', city: '', locality: '黄浦区' },
  { latitude: 32.06, longitude: 118.79, province: '江苏省', city: '南京市', locality: '玄武区' },
  { latitude: 39.91, longitude: 116.4, province: '北京市', city: '', locality: '东城区' },
  { latitude: 23.13, longitude: 113.26, province: '广东省', city: '广州市', locality: '越秀区' },
  { latitude: 30.57, longitude: 104.07, province: '四川省', city: '成都市', locality: '锦江区' },
]

const NEAR_DEGREES = 2

/** The nearest place of the list. Undefined when it is too far away, such as at sea or abroad. */
export function placeAt({ latitude, longitude }: Coordinates): Place | undefined {
  const distance = (place: Coordinates) => Math.hypot(place.latitude - latitude, place.longitude - longitude)
  const [nearest] = [...PLACES].sort((one, other) => distance(one) - distance(other))
  return nearest && distance(nearest) < NEAR_DEGREES ? nearest : undefined
}
