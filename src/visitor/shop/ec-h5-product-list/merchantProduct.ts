import type { EcProduct, MerchantCard } from '@/core/records/ec/products'

const SALE_WEIGHT = 3

/** How much a product is recommended: what was bought counts more than what was looked at. */
export const hotScore = ({ salesCount, viewCount }: EcProduct): number =>
  (Number(salesCount) || 0) * SALE_WEIGHT + (Number(viewCount) || 0)

/** The merchant's place on the outside map; undefined unless both coordinates are known. */
export function mapLink(
  mapService: string,
  { merchantName, longitude, latitude }: Partial<MerchantCard>,
): string | undefined {
  if (!longitude || !latitude) return undefined
  const query = new URLSearchParams({
    position: `${longitude},${latitude}`,
    name: merchantName ?? '',
    src: 'ticket-platform',
    coordinate: 'gaode',
  })
  return `${mapService}/marker?${query}`
}
