/*
 * Keeps the log of questions and answers, and counts from it how often a knowledge entry was used.
 * The log starts with sample questions that run through the same answerTo as live ones, and
 * logLine gives both the same form.
 */
import type { AiChatLogEntry } from '../../../src/core/records/ec/assistant'
import { records, type Scope } from '../../core/world'
import { answerTo, type Answer } from './answers'

interface Logged extends AiChatLogEntry {
  /** The knowledge entry that the answer uses. */
  knowledgeId?: number
}

/**
 * Ordered from oldest to newest, as lines added later will be.
 */
const PAST_QUESTIONS: Array<[question: string, daysAgo: number, time: string]> = [
  ['停车场一天多少钱', 3, '08:41:12'],
  ['65岁老人可以免票吗', 3, '09:20:45'],
  ['推荐一条亲子路线', 3, '10:05:31'],
  ['可以带小狗进去吗，宠物寄养多少钱', 3, '13:32:08'],
  ['什么时候退潮，可以赶海吗', 2, '07:58:27'],
  ['门票买错日期了可以退吗', 2, '09:44:50'],
  ['学生票优惠吗', 2, '11:16:03'],
  ['千层岩崖是怎么形成的', 2, '14:27:39'],
  ['停车场有充电桩吗', 2, '15:02:14'],
  ['景区里有温泉吗', 1, '08:36:55'],
  ['下雨天还能玩什么', 1, '09:12:40'],
  ['几点关门', 1, '10:48:21'],
  ['行李箱可以寄存吗', 1, '12:30:07'],
  ['帮我查一下订单', 1, '15:19:33'],
  ['停车费怎么算', 1, '16:04:18'],
]

export const logLine = (question: string, { answer, intent, hitKnowledge, knowledgeId }: Answer) => ({
  question,
  answer,
  intent,
  hitKnowledge,
  knowledgeId,
  sensitive: intent === 'SENSITIVE',
})

/**
 * The samples are asked as a guest without rights, so 帮我查一下订单 is logged with the request to sign
 * in.
 */
export const chatLog = records<Logged>('id', (scope) =>
  PAST_QUESTIONS.map(([question, daysAgo, time]) => ({
    ...logLine(question, answerTo({ scope, caller: null, hasRight: () => false }, question)),
    createTime: `${scope.day(-daysAgo)} ${time}`,
  })),
)

/** How often answers have used a knowledge entry. */
export const hitsOf = (scope: Scope, id: number): number =>
  chatLog(scope).where(({ knowledgeId }) => knowledgeId === id).length
