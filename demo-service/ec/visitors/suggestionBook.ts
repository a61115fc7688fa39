/*
 * Stores visitors' feedback, fills the table with examples and turns a stored row into the form
 * that clients get. The examples give their times as hours before now, and these become timestamps
 * when the seeds are made for a scope. Type and status are stored as codes, and their display
 * names are looked up for each view.
 */
import {
  SUGGESTION_STATUS,
  SUGGESTION_TYPES,
  type SuggestionItem,
  type SuggestionStatus,
} from '../../../src/core/records/ec/visitors'
import { records, type Scope } from '../../core/world'

/**
 * The stored form has the sender's userId, which the view takes out again.
 */
export interface Suggestion extends Omit<SuggestionItem, 'typeName' | 'statusName'> {
  suggestionId: number
  userId: number
  status: SuggestionStatus
}

/**
 * Only title, content and hoursAgo are required; seeds supplies defaults for type, userId and
 * status.
 */
type Seed = Pick<Suggestion, 'title' | 'content'> &
  Partial<Suggestion> & {
    hoursAgo: number
    /** Hours until the office replied. */
    repliedAfter?: number
  }

const SEEDS: Seed[] = [
  {
    title: '观景台想要一个直饮水点',
    content: '千层岩崖观景台上来要爬半小时，上面只有瓶装水卖。能不能装一个直饮水点，自带杯子的人很多。',
    hoursAgo: 190,
    status: 2,
    reply: '感谢建议！观景台直饮水点已列入本季改造，预计下月启用。',
    repliedAfter: 21,
  },
  {
    type: 'COMPLAINT',
    title: '游客中心停车场出口排队太久',
    content: '下午四点离园，两个出口只开了一个，车里带着老人和孩子，等了四十多分钟。',
    contact: '13900010009',
    userId: 9,
    hoursAgo: 75,
    status: 2,
    reply: '很抱歉让您久等。现在起 15:30 到 18:00 两个出口同时开放，并有专人疏导。',
    repliedAfter: 5,
  },
  {
    type: 'COMPLAINT',
    title: '船票改签电话一直占线',
    content: '因为风浪停航，想改到第二天，打了一上午都是占线。',
    contact: '微信 haifeng_0712',
    hoursAgo: 52,
    status: 1,
    reply: '已联系船务增开改签窗口，处理结果会在这里告诉您。',
    repliedAfter: 3,
  },
  {
    title: '加我微信，代理景区投诉赔付',
    content: '专业代投诉，成功后分成，加微信详聊。',
    hoursAgo: 40,
    status: 3,
    reply: '与景区服务无关，已关闭。',
    repliedAfter: 9,
  },
  {
    title: '希望讲解牌加上拼音',
    content: '孩子刚上一年级，很想自己读岩石的介绍，有拼音就太好了。',
    userId: 9,
    hoursAgo: 20,
  },
  {
    type: 'COMPLAINT',
    title: '老码头厕所没有纸，地面湿滑',
    content: '上午十点左右，靠近 3 号泊位的那一间。老人差点滑倒，请尽快处理。',
    contact: '13700020002',
    hoursAgo: 6,
  },
  {
    title: '夜间灯塔路加几盏地灯',
    content: '看完日落往回走，最后一段台阶很暗，大家都在用手机照明。',
    hoursAgo: 2,
  },
]

const HOUR = 3_600_000

/**
 * The defaults stand before the spread, so a seed's own values win. The first seed was sent 190
 * hours ago and answered 21 hours later, so its replyTime is 169 hours ago. The third has no
 * userId and index 2, which gives 960003. A seed without repliedAfter has no replyTime.
 */
const seeds = (scope: Scope): Array<Partial<Suggestion>> =>
  SEEDS.map(({ hoursAgo, repliedAfter, ...suggestion }, index) => ({
    suggestionId: index + 1,
    type: 'SUGGEST',
    userId: 960_001 + index,
    status: 0,
    createTime: scope.time(-hoursAgo * HOUR),
    replyTime: repliedAfter ? scope.time((repliedAfter - hoursAgo) * HOUR) : undefined,
    ...suggestion,
  }))

export const suggestions = records<Suggestion>('suggestionId', seeds, '该反馈不存在')

export const suggestionView = ({ userId: _sender, ...suggestion }: Suggestion): SuggestionItem => ({
  ...suggestion,
  typeName: SUGGESTION_TYPES[suggestion.type],
  statusName: SUGGESTION_STATUS[suggestion.status],
})
