/*
 * Supplies the posts and messages that the buddy book starts with. Times and trip dates are
 * offsets from the scope's clock, so the data looks recent whenever it is created. People are
 * constants that get spread into posts, joiners and messages, which keeps their ids and names
 * equal in all three. Messages point to posts by number, so a changed post id must be changed
 * there as well. The book imports this code, and only types are imported back, so there is no
 * cycle at run time.
 */
import { sceneryOf } from '../../core/scenery'
import type { Scope } from '../../core/world'
import type { Message, Post } from './buddyBook'

const HOUR = 3600_000

/** Visitors without a demo account. */
const student = { userId: 9001, userName: '陈一帆' }
/**
 * Joins post 3 and writes there too: its author sees her full name, while other visitors see it
 * masked.
 */
const mother = { userId: 9002, userName: '许佳宁' }
/**
 * Joins post 5, which is of kind 'DRIVE', so even its author sees this phone number masked.
 */
const angler = { userId: 9003, userName: '吴海生' }
const driver = { userId: 9004, userName: '钟远山' }
const painter = { userId: 9005, userName: '白露' }
const tourist = { userId: 9, userName: '叶初晴' }

/**
 * Recruiting posts end as the clock moves on: post 2 leaves one day after the start and lasts one
 * day, so it is over on the second day after the start (-1 + 1 = 0). The posts of kind 'DRIVE'
 * have no coordinates, as their form sends none, and therefore show no distance.
 */
export const seedPosts = (scope: Scope): Array<Partial<Post>> => [
  {
    ...student,
    id: 1,
    kind: 'TRAVEL',
    status: 0,
    viewCount: 86,
    createTime: scope.time(-3 * HOUR),
    title: '早起走海岸古道，缺 2 人拼车',
    destName: '岩汐海岸古道',
    meetPoint: '游客中心东门',
    longitude: 121.943,
    latitude: 30.132,
    goDate: scope.day(3),
    days: 1,
    budgetYuan: 80,
    expectNum: 3,
    genderLimit: 'ANY',
    contactPhone: '13700020001',
    content: '早上七点出发，全程约 12 公里，强度中等。自带午饭和两升水，车费平摊。',
    imagesJson: JSON.stringify(['海岸古道', '千层岩崖', '灯塔'].map(sceneryOf)),
    joiners: [{ ...painter, phone: '13700020005' }],
  },
  {
    ...mother,
    id: 2,
    kind: 'TRAVEL',
    status: 0,
    viewCount: 132,
    createTime: scope.time(-20 * HOUR),
    title: '带娃赶海，找一家同行',
    destName: '海豹湾滩涂',
    meetPoint: '老码头售票处',
    longitude: 121.952,
    latitude: 30.121,
    goDate: scope.day(1),
    days: 1,
    expectNum: 2,
    genderLimit: 'ANY',
    contactPhone: '13700020002',
    content: '孩子六岁，想找年龄差不多的小朋友一起挖蛤蜊。工具我多带一套。',
    joiners: [],
  },
  {
    ...tourist,
    id: 3,
    kind: 'TRAVEL',
    status: 0,
    viewCount: 41,
    createTime: scope.time(-28 * HOUR),
    title: '看日出，住一晚灯塔民宿',
    destName: '礁石岛灯塔',
    meetPoint: '老码头 3 号泊位',
    longitude: 121.949,
    latitude: 30.126,
    goDate: scope.day(5),
    days: 2,
    budgetYuan: 260,
    expectNum: 2,
    genderLimit: 'FEMALE',
    contactPhone: '13900010009',
    content: '已订好双床房，船票各自买。',
    joiners: [{ ...mother, phone: '13700020002', remark: '我带相机' }],
  },
  {
    ...angler,
    id: 4,
    kind: 'TRAVEL',
    status: 1,
    viewCount: 57,
    createTime: scope.time(-3 * 24 * HOUR),
    title: '夜钓小队，四人已齐',
    destName: '北堤夜钓',
    meetPoint: '北堤停车场',
    longitude: 121.931,
    latitude: 30.141,
    goDate: scope.day(),
    days: 1,
    budgetYuan: 50,
    expectNum: 3,
    genderLimit: 'MALE',
    joiners: [student, driver, { userId: 9006, userName: '老何' }],
  },
  {
    ...driver,
    id: 5,
    kind: 'DRIVE',
    status: 0,
    viewCount: 73,
    createTime: scope.time(-9 * HOUR),
    title: '环湾东线两日，寻 2 车同行',
    destName: '澄湾—东礁—盐田 沿海线',
    meetPoint: '澄湾高速口停车场',
    goDate: scope.day(4),
    days: 2,
    budgetYuan: 400,
    expectNum: 2,
    genderLimit: 'ANY',
    contactPhone: '13700020004',
    content: '七座车，车上两大一小，可接受带娃。油费各付，过路费平摊。',
    joiners: [{ ...angler, phone: '13700020003' }],
  },
  {
    ...painter,
    id: 6,
    kind: 'DRIVE',
    status: 0,
    viewCount: 25,
    createTime: scope.time(-50 * HOUR),
    title: '写生小环线，副驾还有两个空位',
    destName: '盐田写生半日',
    goDate: scope.day(2),
    days: 1,
    budgetYuan: 0,
    expectNum: 2,
    genderLimit: 'ANY',
    content: '慢慢开，看到好景就停。',
    joiners: [],
  },
]

/**
 * Within a post, older messages must come first, because the `active` order takes the last one as
 * the latest: post 1 has 2.5 hours ago, then 2.2.
 */
export const seedMessages = (scope: Scope): Array<Partial<Message>> => {
  // Sets no author, so each entry has to add `userId` and `userName` itself.
  const textMessage = (postId: number, hoursAgo: number, content: string): Partial<Message> => ({
    postId,
    content,
    msgType: 'TEXT',
    status: 1,
    createTime: scope.time(-hoursAgo * HOUR),
  })
  return [
    { ...painter, ...textMessage(1, 2.5, '可以中途停下来画半小时吗？') },
    { ...student, ...textMessage(1, 2.2, '可以的，崖顶正好要休息。') },
    { ...tourist, ...textMessage(2, 6, '请问大概几点退潮？') },
    { ...mother, ...textMessage(3, 20, '民宿可以带小狗吗？') },
    { ...angler, ...textMessage(5, 4, '我从盐田出发，能在东礁会合吗？') },
    // Spam, for the moderator to block.
    { userId: 9007, userName: '船票代购', ...textMessage(2, 1, '低价船票加我，先转账后出票，全岛最低！') },
  ]
}
