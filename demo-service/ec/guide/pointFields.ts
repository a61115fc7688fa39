import { POI_TYPES, type ScenicPoiWrite } from '../../../src/core/records/ec/guide'
import { degrees, flag, oneOf, optional, withMessage, text, integer, type Fields } from '../../core/input'

/** Fields of a point, in the form and in the import. One wrong position would shrink the map of all points. */
export const point = {
  name: withMessage('请填写点位名称，最多 60 字', text(60)),
  poiType: withMessage('请选择点位类型', oneOf(POI_TYPES)),
  longitude: withMessage('经度须为 -180 到 180 之间的数字', degrees(180)),
  latitude: withMessage('纬度须为 -90 到 90 之间的数字', degrees(90)),
  address: optional(withMessage('地址最多 200 字', text(200)), ''),
  openTime: optional(withMessage('开放时间最多 60 字', text(60)), ''),
  intro: optional(withMessage('点位介绍最多 1000 字', text(1000)), ''),
  audioUrl: optional(withMessage('语音地址最多 300 字', text(300)), ''),
  triggerRadius: optional(withMessage('语音触发半径须为 0 到 5000 的整数', integer(0, 5000)), null),
  sortOrder: optional(withMessage('排序号须为 0 到 9999 的整数', integer(0, 9999)), 0),
  status: flag,
} satisfies Fields<ScenicPoiWrite>
