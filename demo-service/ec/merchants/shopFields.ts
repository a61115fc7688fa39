/*
 * Holds the input rules for the details of a shop, as one set of readers that several forms can
 * share. The readers for its position are separate, so a form has to add them itself.
 */
import { SHOP_PHONE_PATTERN } from '../../../src/core/records/ec/merchants'
import { degrees, arrayOf, matching, optional, withMessage, text } from '../../core/input'
import { pictureAddress } from '../pictures'

/** The fields of a shop that both the office and the merchant can change. */
export const shopFields = {
  merchantName: withMessage('请输入商家名称，最多 40 个字', text(40)),
  contactName: optional(text(20)),
  contactPhone: optional(withMessage('请输入正确的联系电话', matching(SHOP_PHONE_PATTERN))),
  address: optional(text(200)),
  navAddress: optional(text(100)),
  openTime: optional(text(30)),
  intro: optional(text(500)),
  businessScope: optional(text(300)),
  featuredProducts: optional(text(300)),
  notice: optional(text(300)),
  coverImage: optional(pictureAddress),
  images: arrayOf(pictureAddress, 60),
}

/**
 * Both coordinates give the same message, so the user isn't told which one is wrong.
 */
const POSITION_RULE = '请填写正确的经纬度'

export const longitude = withMessage(POSITION_RULE, degrees(180))
export const latitude = withMessage(POSITION_RULE, degrees(90))
