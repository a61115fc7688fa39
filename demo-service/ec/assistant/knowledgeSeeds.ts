/*
 * Turns one list of entries about the park into two sets of initial records: the knowledge itself,
 * and the log of the entries that were fed. SEEDS holds what both share, with an age in days
 * instead of a date. timeOf and sizeOf derive the time and the size text from it, so an entry and
 * its log line agree. Ids follow the position in the list, so an entry inserted in the middle
 * renumbers those after it.
 */
import { fileSize } from '../../../src/core/lib/fileSize'
import type { KnowledgeFeedRecord } from '../../../src/core/records/ec/assistant'
import type { Scope } from '../../core/world'
import type { Knowledge } from './knowledgeBook'

/**
 * An entry needs text in `content` or `summary`, because sizeOf measures one of the two. `daysAgo`
 * is taken out before the records are made and has to stay below 50, see timeOf.
 */
type Seed = Pick<Knowledge, 'title' | 'category' | 'tags' | 'sourceType' | 'content' | 'summary'> & {
  daysAgo: number
}

/**
 * Gives all common questions the same age, which timeOf turns into 09:48:26 on that day.
 */
const faq = (title: string, category: string, tags: string, content: string): Seed => ({
  title,
  category,
  tags,
  content,
  sourceType: 'FAQ',
  daysAgo: 38,
})

/**
 * The ten questions get the ids 1 to 10, the three fed entries 11 to 13.
 */
const SEEDS: Seed[] = [
  faq(
    '你能帮我做什么',
    '问候',
    '你好,您好,介绍,帮助',
    '你好！我可以回答门票、交通和开放时间的问题，推荐游览路线，也可以帮你查自己的订单。',
  ),
  faq(
    '卫生间在哪里',
    '服务',
    '厕所,洗手间,母婴室',
    '游客中心、地质博物馆和灯塔茶座旁都有卫生间，其中游客中心设有母婴室和无障碍卫生间。在「周边」里可以看到离您最近的一处。',
  ),
  faq(
    '怎么预约讲解员',
    '讲解',
    '导游,讲解,预约',
    '在「商城」首页进入「导游预约」，选择讲解员和时间即可。地质博物馆每天 10:00、14:00 有免费讲解，不用预约。',
  ),
  faq(
    '几点开门、几点停止入园',
    '开放',
    '开放时间,营业,关门,闭园,开园',
    '景区每天 08:00 开园，17:00 停止入园，17:30 清园。悬崖栈道遇六级以上大风会临时关闭。',
  ),
  faq(
    '门票可以退吗',
    '票务',
    '退票,退款,改签,取消',
    '未使用的门票在游玩日当天 17:00 前可以申请退款：在「我的」→「我的订单」里打开订单，点「申请退款」。已核销的门票不能退。',
  ),
  faq(
    '门票多少钱、在哪里买',
    '票务',
    '票价,价格,购票,买票',
    '在「商城」的「门票」里可以看到当天各票型的价格和余票，付款后凭身份证或二维码入园，不用换票。',
  ),
  faq(
    '儿童、老人和学生有没有优惠',
    '票务',
    '优惠票,免票,半价,身高,残疾人,军人',
    '身高 1.2 米以下儿童、65 周岁以上老人凭身份证免票；学生凭学生证购买优惠票。优惠证件请在入园时随身携带。',
  ),
  faq(
    '停车场怎么收费',
    '交通',
    '停车费,车位,自驾,充电桩',
    '游客中心停车场小型车前 2 小时 10 元，之后每小时 3 元，每天最多 30 元；新能源车位有充电桩。节假日车位紧张，建议乘坐接驳车。',
  ),
  faq(
    '能不能带宠物入园',
    '服务',
    '宠物,狗,猫',
    '导盲犬可以入园。其他宠物请寄放在游客中心东侧的宠物寄养处，每只每天 40 元，需要提供免疫证明。',
  ),
  faq(
    '行李寄存在哪里',
    '服务',
    '寄存,行李箱,轮椅,婴儿车,充电宝',
    '游客中心一层有寄存柜，小件 10 元、大件 20 元，当天有效。同一柜台可以借用轮椅和婴儿车，押金 200 元。',
  ),
  {
    title: '下雨天可以去哪里玩',
    category: '导览',
    tags: '雨天,室内',
    sourceType: 'TEXT',
    content:
      '雨天建议走室内路线：游客中心 → 地质博物馆（每天 10:00、14:00 有免费讲解）→ 灯塔茶座。崖边石阶湿滑，雨天不要下到千层岩崖底部。',
    daysAgo: 21,
  },
  {
    title: '潮汐表怎么看，什么时候可以下滩',
    category: '导览',
    tags: '赶海,退潮,涨潮,潮间带',
    sourceType: 'DOC',
    content:
      '退潮前后各两小时可以下滩，入口处的公告牌每天更新当日潮时。\n\n涨潮时潮音洞只在洞口观看。大潮日潮水上涨很快，请听从工作人员安排。\n\n下滩请穿防滑鞋，不要翻动岩石，贝类和海藻请留在原处。',
    daysAgo: 16,
  },
  {
    title: '千层岩崖是怎样形成的',
    category: '讲解',
    tags: '地质,岩层,海蚀',
    sourceType: 'VIDEO',
    content: '',
    summary:
      '千层岩崖由一亿年前的火山沉积岩构成，海浪把较软的岩层先掏空，留下一道道凸起的硬岩，远看像叠起来的书页。',
    daysAgo: 9,
  },
]

/**
 * The minute grows with the age: 21 days ago gives 09:31:26. From 50 days on it would reach 60,
 * which is no valid minute.
 */
const timeOf = (scope: Scope, daysAgo: number) => `${scope.day(-daysAgo)} 09:${10 + daysAgo}:26`

/**
 * Counts UTF-8 bytes, not characters: a Chinese character takes three. The video has an empty
 * `content`, so its summary is measured.
 */
const sizeOf = ({ content, summary }: Seed) => fileSize(Buffer.byteLength(content || summary!))

/** The knowledge base at the start. */
export const knowledgeSeeds = (scope: Scope): Array<Partial<Knowledge>> =>
  SEEDS.map(({ daysAgo, ...seed }, index) => ({
    ...seed,
    id: index + 1,
    status: 1,
    fileSizeText: sizeOf({ ...seed, daysAgo }),
    createTime: timeOf(scope, daysAgo),
  }))

/** Log fields of a successful feed. */
export const LEARNED = {
  successCount: 1,
  failCount: 0,
  status: 1,
  statusText: '成功',
  message: '已生成 1 条知识',
}

/**
 * feedSeeds drops the FAQ entries before it looks here, but the type of `sourceType` still demands
 * that key.
 */
const ENDINGS = { DOC: '.md', VIDEO: '.mp4', TEXT: '', FAQ: '' }

/** The log of the seeded entries. Answers to common questions are missing: they were never fed. */
export const feedSeeds = (scope: Scope): Array<Partial<KnowledgeFeedRecord>> =>
  SEEDS.filter(({ sourceType }) => sourceType !== 'FAQ').map((seed, index) => ({
    fileName: seed.title + ENDINGS[seed.sourceType],
    feedType: seed.sourceType,
    fileSizeText: sizeOf(seed),
    ...LEARNED,
    costMs: 12 + index * 7,
    createTime: timeOf(scope, seed.daysAgo),
  }))
