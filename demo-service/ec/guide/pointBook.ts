/*
 * Builds the points of the guide's map from a table of seeds and gives them out as guidePoints. A
 * row's place in the table decides its id, its audio file and its sort order: the second row, 潮音洞,
 * gets id 2, /audio/guide/2.mp3 and sort order 20. seededPointId works out the same id from the
 * name, so a row put in the middle moves the ids of those after it, but seeds that refer to points
 * by name still fit. A name that isn't in the table gives 0, which no seeded point has.
 */
import type { PoiType, ScenicPoi } from '../../../src/core/records/ec/guide'
import { sceneryOf } from '../../core/scenery'
import { records } from '../../core/world'

/**
 * Position alone tells the values apart. Longitude comes before latitude, and both are plain
 * numbers, so the type wouldn't notice if they were swapped. The radius sets two fields: 60 in the
 * first row gives an audio address and a triggerRadius of 60, while a row without it gets an empty
 * address and null.
 */
type Seed = [
  name: string,
  poiType: PoiType,
  longitude: number,
  latitude: number,
  address: string,
  openTime: string,
  intro: string,
  /** Radius in metres in which its audio guide starts. Without one, it has no audio. */
  audioRadius?: number,
]

/**
 * Seeds hold only the end of an address. The record puts province, city and town in front, so a
 * row mustn't repeat them.
 */
const HARBOUR = '码头街'
const SEA_ROAD = '望海路'
const LIGHTHOUSE_ROAD = '灯塔路'
const DAY = '08:00-17:30'
const ALWAYS = '全天'

// From the east gate along the shore to the harbour, and over the cliffs to the lighthouse.
/* prettier-ignore */
const SEEDS: Seed[] = [
  ['千层岩崖', 'SCENIC', 121.9459, 30.1311, SEA_ROAD, DAY, '海浪在崖壁上刻出的层层岩带，退潮后可以走到崖下。', 60],
  ['潮音洞', 'SCENIC', 121.9484, 30.1333, SEA_ROAD, DAY, '涨潮时浪涌入洞，回声如鼓；大潮日只在洞口观看。', 40],
  ['盐田观鸟台', 'SCENIC', 121.9348, 30.1259, SEA_ROAD, '06:00-18:00', '冬春两季有鸻鹬和白鹭停歇，台上备有望远镜。', 50],
  ['地质博物馆', 'SCENIC', 121.9411, 30.1299, `${SEA_ROAD} 6 号`, '09:00-17:00', '三个展厅讲海蚀地貌的来历，周一闭馆。', 30],
  ['悬崖玻璃平台', 'SCENIC', 121.9533, 30.1367, `${LIGHTHOUSE_ROAD} 18 号`, DAY, '悬在海面上方，雨天和六级以上大风时关闭。', 30],
  ['老灯塔', 'SCENIC', 121.9561, 30.1389, LIGHTHOUSE_ROAD, DAY, '石砌灯塔，塔身维修期间只能在外围观看。', 50],
  ['东大门', 'ENTRANCE', 121.9406, 30.1292, `${SEA_ROAD} 1 号`, DAY, '主入口，可现场购票和取票。'],
  ['码头入口', 'ENTRANCE', 121.9372, 30.1321, `${HARBOUR} 2 号泊位旁`, DAY, '乘船到达的游客由此入园。'],
  ['西出口', 'ENTRANCE', 121.9327, 30.1276, '西停车场旁', DAY, '只出不进，出口外就是西停车场。'],
  ['栈道入口', 'ENTRANCE', 121.9501, 30.1348, LIGHTHOUSE_ROAD, DAY, '望潮海蚀栈道的起点，需另持栈道票或联票。'],
  ['东大门卫生间', 'TOILET', 121.9409, 30.1295, '东大门内右侧', ALWAYS, '设无障碍卫生间和婴儿护理台。'],
  ['千层岩崖卫生间', 'TOILET', 121.9453, 30.1307, '千层岩崖观景台下', DAY, ''],
  ['码头卫生间', 'TOILET', 121.9376, 30.1317, HARBOUR, ALWAYS, '设无障碍卫生间。'],
  ['栈道中段卫生间', 'TOILET', 121.9517, 30.1358, '栈道 600 米处', DAY, '栈道上只有这一处卫生间。'],
  ['游客中心', 'SERVICE', 121.9403, 30.1288, '东大门南侧', '08:00-18:00', '咨询、寄存、轮椅和童车借用、失物招领。'],
  ['医务室', 'SERVICE', 121.9401, 30.1286, '游客中心一层', DAY, '处理常见外伤和中暑，备有除颤仪。'],
  ['码头服务亭', 'SERVICE', 121.9374, 30.1319, HARBOUR, DAY, '查询船班和潮汐时刻，可借雨伞。'],
  ['听涛亭', 'REST', 121.9471, 30.1322, '千层岩崖与潮音洞之间', ALWAYS, '有遮阳长椅和直饮水。'],
  ['盐田草坪', 'REST', 121.9356, 30.1265, '盐田观鸟台北侧', ALWAYS, '可以野餐，请带走垃圾。'],
  ['灯塔茶座', 'REST', 121.9556, 30.1384, '老灯塔下', '09:00-17:00', '栈道终点的休息处，有充电插座。'],
  ['东停车场', 'PARKING', 121.9397, 30.1281, '东大门外', '07:00-19:00', '320 个车位，其中 40 个带充电桩。'],
  ['西停车场', 'PARKING', 121.9322, 30.1273, '西出口外', '07:00-19:00', '180 个车位，大巴车请停这里。'],
  ['码头小吃街', 'DINING', 121.9369, 30.1325, HARBOUR, '10:00-20:00', '海蛎煎、鱼丸和现烤海苔。'],
  ['望海餐厅', 'DINING', 121.9415, 30.1303, `${SEA_ROAD} 9 号`, '10:30-19:30', '可接待团队用餐，请提前半天预订。'],
  ['栈道咖啡', 'DINING', 121.9505, 30.1351, '栈道入口旁', '09:00-17:30', ''],
]

/** Points of the guide's map, which recommended routes refer to. */
export const guidePoints = records<ScenicPoi>(
  'id',
  () =>
    SEEDS.map(([name, poiType, longitude, latitude, address, openTime, intro, audioRadius], index) => ({
      id: index + 1,
      name,
      poiType,
      longitude,
      latitude,
      address: `浙江宁波市澄湾镇${address}`,
      openTime,
      intro,
      audioUrl: audioRadius ? `/audio/guide/${index + 1}.mp3` : '',
      coverImage: poiType === 'SCENIC' ? sceneryOf(name) : '',
      triggerRadius: audioRadius ?? null,
      sortOrder: (index + 1) * 10,
      status: 1,
    })),
  '点位不存在或已删除',
)

/** The id of a seeded point, for other seeds. The point may have been removed before they are made. */
export const seededPointId = (pointName: string): number =>
  SEEDS.findIndex(([name]) => name === pointName) + 1
