import { POI_TYPES, type ScenicPoiWrite } from '../../../src/core/records/ec/guide'
import { degrees, flag, oneOf, optional, saying, text, whole, type Fields } from '../../core/input'

/** What the form and the spreadsheet may say of a point. One out of range would squeeze the phone's map into a corner. */
export const point = {
  name: saying('请填写点位名称，最多 60 字', text(60)),
  poiType: saying('请选择点位类型', oneOf(POI_TYPES)),
  longitude: saying('经度须为 -180 到 180 之间的数字', degrees(180)),
  latitude: saying('纬度须为 -90 到 90 之间的数字', degrees(90)),
  address: optional(saying('地址最多 200 字', text(200)), ''),
  openTime: optional(saying('开放时间最多 60 字', text(60)), ''),
  intro: optional(saying('点位介绍最多 1000 字', text(1000)), ''),
  audioUrl: optional(saying('语音地址最多 300 字', text(300)), ''),
  triggerRadius: optional(saying('语音触发半径须为 0 到 5000 的整数', whole(0, 5000)), null),
  sortOrder: optional(saying('排序号须为 0 到 9999 的整数', whole(0, 9999)), 0),
  status: flag,
} satisfies Fields<ScenicPoiWrite>
