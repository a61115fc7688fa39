/*
 * Supplies the shares that the demo starts with, as a short list completed by shareSeeds. They
 * cover the three states, approved, rejected and waiting, so both the visitors' list and the
 * office's queue have content.
 */
import { sceneryOf } from '../../core/scenery'
import type { Scope } from '../../core/world'
import type { Share } from './driveShareBook'

type Seed = Pick<Share, 'title' | 'authorName'> &
  Partial<Share> & {
    /**
     * Relative to the scope's clock, so the shares keep their age whenever the demo is started.
     */
    hoursAgo: number
    /** Names from which its pictures are drawn. */
    pictures?: string[]
  }

/**
 * An entry without a status is waiting, and one without a type is a photo share. Route ids are
 * positions in the route seeds, counted from 1.
 */
const SEEDS: Seed[] = [
  {
    shareType: 'GUIDE',
    title: '环岛东线一日，三个停车点就够了',
    authorName: '苏映雪',
    content:
      '五点半从澄湾镇出发，第一站千层岩崖，停车场不大，六点前到才有位置。第二站老码头吃早饭，车停在牌坊外面。灯塔路弯多，限速 40，别赶。全程油耗不到 7 升，充电桩只有游客中心有。',
    locationName: '千层岩崖观景台',
    routeId: 1,
    hoursAgo: 70,
    viewCount: 862,
    likeCount: 73,
    status: 1,
    pictures: ['千层岩崖日出', '老码头早市'],
  },
  {
    title: '盐田的傍晚，像一面镜子',
    authorName: '郑远',
    locationName: '盐田观鸟台',
    hoursAgo: 52,
    viewCount: 415,
    likeCount: 58,
    status: 1,
    pictures: ['盐田傍晚', '盐田倒影', '归鸟'],
  },
  {
    title: '山顶茶园，云就在车窗外',
    authorName: '何静',
    content: '雾来得很快，开雾灯慢慢下山。',
    routeId: 2,
    hoursAgo: 30,
    viewCount: 203,
    likeCount: 21,
    status: 1,
    pictures: ['山顶茶园'],
  },
  {
    title: '加微信，低价代订景区门票',
    authorName: '小李票务',
    content: '全网最低价，先付款后出票，名额有限，加微信详聊。',
    hoursAgo: 26,
    status: 2,
    pictures: ['代订门票'],
  },
  {
    title: '渔村的清晨',
    authorName: '叶初晴',
    locationName: '老码头',
    routeId: 3,
    userId: 9,
    hoursAgo: 5,
    pictures: ['渔村清晨', '晒网'],
  },
  {
    shareType: 'GUIDE',
    title: '带老人孩子走渔村环线，这样安排不累',
    authorName: '马晓峰',
    content:
      '全程 31 公里，我们走了大半天。村道窄，会车时在加宽处等一等。中午在第二个渔村吃饭，有儿童椅；下午退潮后下滩，鞋一定要防滑。厕所在每个村口，干净。',
    routeId: 3,
    hoursAgo: 2,
    pictures: ['渔村环线'],
  },
]

/**
 * The entry's own fields are spread last and win over the defaults: the fifth would get userId
 * 950005 but brings its own. hoursAgo and pictures are taken out first, so they don't end up in
 * the record; 70 hours become an offset of -252,000,000 ms.
 */
export const shareSeeds = (scope: Scope): Array<Partial<Share>> =>
  SEEDS.map(({ hoursAgo, pictures, ...share }, index) => ({
    id: index + 1,
    userId: 950_001 + index,
    shareType: 'PHOTO',
    content: '',
    imagesJson: pictures ? JSON.stringify(pictures.map(sceneryOf)) : null,
    routeId: null,
    locationName: '',
    lng: null,
    lat: null,
    createTime: scope.time(-hoursAgo * 3_600_000),
    viewCount: 0,
    likeCount: 0,
    status: 0,
    ...share,
  }))
