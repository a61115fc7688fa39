import { records } from '../../core/world'

export interface Merchant {
  merchantId: number
  merchantName: string
  /** Who runs the shop. */
  userId?: number
  score: number
  openTime: string
  address: string
  contactPhone: string
  longitude: number
  latitude: number
  /** 1: approved. */
  status: number
}

/** One record behind the shop, the commerce console and the merchant's workbench. */
export const merchants = records<Merchant>(
  'merchantId',
  () => [
    {
      merchantId: 1,
      merchantName: '阿婆海味铺',
      userId: 7,
      score: 4.8,
      openTime: '08:30-18:00',
      address: '澄湾岩汐主景区码头街 12 号',
      contactPhone: '13900010007',
      longitude: 121.9412,
      latitude: 30.1287,
      status: 1,
    },
    {
      merchantId: 2,
      merchantName: '汐石文创',
      score: 4.6,
      openTime: '09:00-17:30',
      address: '地质博物馆一层',
      contactPhone: '0574-66180022',
      longitude: 121.9388,
      latitude: 30.1301,
      status: 1,
    },
    {
      merchantId: 3,
      merchantName: '听潮小筑民宿',
      score: 4.9,
      openTime: '全天',
      address: '望潮村 36 号',
      contactPhone: '0574-66180036',
      longitude: 121.9467,
      latitude: 30.1242,
      status: 1,
    },
  ],
  '商家不存在',
)
