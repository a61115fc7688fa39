import { SHOP_PHONE_PATTERN } from '../../../src/core/records/ec/merchants'
import { degrees, many, matching, optional, saying, text } from '../../core/input'
import { pictureAddress } from '../pictures'

/** What a shop says of itself, whoever writes it: the office or the merchant. */
export const shopFields = {
  merchantName: saying('请输入商家名称，最多 40 个字', text(40)),
  contactName: optional(text(20)),
  contactPhone: optional(saying('请输入正确的联系电话', matching(SHOP_PHONE_PATTERN))),
  address: optional(text(200)),
  navAddress: optional(text(100)),
  openTime: optional(text(30)),
  intro: optional(text(500)),
  businessScope: optional(text(300)),
  featuredProducts: optional(text(300)),
  notice: optional(text(300)),
  coverImage: optional(pictureAddress),
  images: many(pictureAddress, 60),
}

const PLACE_ASKED = '请填写正确的经纬度'

export const longitude = saying(PLACE_ASKED, degrees(180))
export const latitude = saying(PLACE_ASKED, degrees(90))
