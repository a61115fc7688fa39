/*
 * Made-up shops and facilities around the park. Collections use them instead of a map service, because the demo
 * service makes no outside calls.
 */
import type { Coordinates } from '../../core/distance'

/**
 * A shop as the collection finds it, before it has an id, a distance or a decision. The
 * coordinates are needed to measure how far it is from the centre.
 */
export interface KnownShop extends Coordinates {
  /**
   * Also links a decision to its shop: resolve() changes the places whose name equals the refName
   * of the record.
   */
  name: string
  categoryCode: string
  address: string
  openTime: string
  /** Separated by "、". */
  products: string
  /**
   * Judged together with the name and the products. The word 麻将 in the intro of 顺风棋牌室 makes that
   * shop wait for the office, while 博彩 blocks 海角娱乐城.
   */
  intro: string
  phone?: string
}

export interface KnownFacility extends Coordinates {
  /**
   * The only text of a facility that is judged.
   */
  name: string
  /** A code of `NEARBY_FACILITY_TYPES`. */
  type: string
  address: string
}

/**
 * Longitude comes before latitude. Both are plain numbers, so the compiler doesn't notice when
 * they are swapped. The phone is last because some shops have none.
 */
type ShopLine = [
  name: string,
  categoryCode: string,
  address: string,
  openTime: string,
  products: string,
  intro: string,
  longitude: number,
  latitude: number,
  phone?: string,
]

/* prettier-ignore */
const SHOPS: ShopLine[] = [
  ['望海面馆', 'LOCAL_FOOD', '澄湾镇望海路 18 号', '06:00-20:30', '小海鲜面、雪菜黄鱼面', '早市码头的鱼，中午就在碗里。', 121.9436, 30.1318, '0574-81200318'],
  ['石浦婶子海鲜排档', 'LOCAL_FOOD', '澄湾镇渔港路 6 号', '10:30-22:00', '清蒸梭子蟹、葱油蛏子', '自己挑，当面称，加工费写在墙上。', 121.9489, 30.1352, '0574-81200506'],
  ['潮头茶馆', 'LOCAL_FOOD', '澄湾镇老街 31 号', '09:00-21:00', '望海茶、海苔饼', '二楼看得见潮水进港。', 121.9361, 30.1273, '0574-81200631'],
  ['林家渔乐园', 'FARMHOUSE', '望潮村 9 号', '全天', '拉网体验、渔家六人桌', '跟船老大出海拉一网，回来现烧。', 121.9573, 30.1184, '0574-81200709'],
  ['山海驿客栈', 'FARMHOUSE', '岩头村 22 号', '全天', '观星房、手磨豆浆早餐', '离登山口三百米，行李可以寄存。', 121.9217, 30.1426, '0574-81200822'],
  ['橘园人家', 'FARMHOUSE', '橘湾乡塘里村 5 号', '08:00-20:00', '采橘、柴火饭', '十月到腊月可以进园采橘，按斤算。', 121.8654, 30.1721, '0574-81200905'],
  ['东礁干货行', 'LOCAL_PRODUCT', '澄湾镇渔港路 15 号', '07:30-18:30', '鳗鲞、虾皮、墨鱼干', '渔港边开了二十年，论斤也论两。', 121.9502, 30.1347, '0574-81200115'],
  ['塘里蜂场', 'LOCAL_PRODUCT', '橘湾乡塘里村北', '08:00-17:00', '橘花蜜、蜂巢蜜', '橘花开时摇的蜜，一年只有一季。', 121.8612, 30.1768],
  ['蓝染小院', 'HANDMADE', '澄湾镇老街 8 号', '09:30-18:00', '蓝染方巾、帆布袋', '一块布染两个小时，当天能带走。', 121.9354, 30.1269, '0574-81200208'],
  ['贝壳工坊', 'HANDMADE', '沙滩路 3 号', '10:00-19:00', '贝壳风铃、海玻璃吊坠', '捡来的贝壳也可以拿来做。', 121.9611, 30.1246],
  ['船灯铺子', 'TRADITION_SKILL', '旧船坞 11 号', '09:00-16:30', '纸船灯、渔歌小课', '正月里游的船灯，平日在这里学着扎。', 121.9293, 30.1199, '0574-81200411'],
  ['鹤岭年糕坊', 'TRADITION_SKILL', '鹤岭镇水碓路 2 号', '08:00-17:00', '手打年糕、青团', '石臼还在用，赶上出笼可以尝一口。', 121.7418, 30.2256, '0574-81201002'],
  ['顺风棋牌室', 'OTHER', '澄湾镇新街 40 号', '12:00-23:00', '茶水、包间', '老街坊打麻将、下象棋的地方。', 121.9398, 30.1341],
  ['海角娱乐城', 'OTHER', '澄湾镇外滩路 77 号', '18:00-02:00', '博彩机、酒水', '通宵营业，设博彩专区。', 121.9476, 30.1389],
  ['北仑渡口饭店', 'LOCAL_FOOD', '渡口镇沿江路 1 号', '10:00-21:00', '江鲜、年糕炒蟹', '等渡船的人都在这里吃一口。', 121.4012, 30.4105, '0574-81209001'],
]

/* prettier-ignore */
const FACILITIES: Array<[name: string, type: string, address: string, longitude: number, latitude: number]> = [
  ['望海路公共停车场', 'PARKING', '澄湾镇望海路 30 号', 121.9442, 30.1309],
  ['老街公共厕所', 'TOILET', '澄湾镇老街口', 121.9366, 30.1278],
  ['澄湾镇卫生院', 'MEDICAL', '澄湾镇新街 12 号', 121.9387, 30.1336],
  ['滨海加油站', 'GAS', '滨海公路 18 公里处', 121.9135, 30.1462],
  ['渔港充电站', 'CHARGING', '澄湾镇渔港路 2 号', 121.9481, 30.1344],
  ['澄湾农商银行', 'BANK', '澄湾镇新街 3 号', 121.9379, 30.1331],
  ['景区东门公交站', 'BUS', '望海路东门外', 121.9424, 30.1302],
  ['望潮亭休息区', 'REST', '望潮村口', 121.9558, 30.1191],
  ['游客码头公共WiFi', 'WIFI', '码头候船厅', 121.9463, 30.1294],
  ['橘湾乡快递点', 'OTHER', '橘湾乡政府旁', 121.8688, 30.1703],
]

/**
 * The position in this list becomes the shop's id. collect() numbers the places before it drops
 * distant ones, so the others keep their ids when the radius changes: 蓝染小院 at index 8 gets 900_001
 * + 8 = 900_009. 北仑渡口饭店 lies about 60 km from the demo park's centre, outside the default radius
 * of 50.
 */
export const shopsAround: KnownShop[] = SHOPS.map(
  ([name, categoryCode, address, openTime, products, intro, longitude, latitude, phone]) => ({
    name,
    categoryCode,
    address,
    openTime,
    products,
    intro,
    longitude,
    latitude,
    phone,
  }),
)

/**
 * Facilities are numbered by position as well, but from 0 and without an offset, since they are
 * listed apart from the shops.
 */
export const facilitiesAround: KnownFacility[] = FACILITIES.map(
  ([name, type, address, longitude, latitude]) => ({ name, type, address, longitude, latitude }),
)
