/*
 * The assistant's answers. The sources are tried in order: blocked words, the user's orders, the knowledge base,
 * today's number of visitors, transport lines, recommended routes. The first answer counts.
 */
import { formatDateTime } from '../../../src/core/lib/dates'
import type { AiChatReply } from '../../../src/core/records/ec/assistant'
import { EC_ORDER_STATUS_CODES, type MyOrderRow } from '../../../src/core/records/ec/orders'
import type { Call } from '../../core/call'
import type { Scope } from '../../core/world'
import { orderBook } from '../../orders/orderBook'
import { orderView } from '../../orders/orderViews'
import { daysFrom, totalSales } from '../../reports/salesSums'
import { lines } from '../bookings/transitBook'
import { guidePoints } from '../guide/pointBook'
import { guideRoutes, type StoredRoute } from '../guide/routeBook'
import { hitsIn } from '../nearby/wordBook'
import { ordersOf } from '../orders/ordersOf'
import { shopOrders } from '../orders/shopOrders'
import { shopRow } from '../orders/shopOrderViews'
import { profileOf } from '../platformInfo/companyBook'
import { knowledge, search, type Knowledge } from './knowledgeBook'
import { wordsOf } from './words'

/** The user who asks: a guest, a visitor or a member of staff. */
export type User = Pick<Call, 'scope' | 'caller' | 'hasRight'>

export interface Answer extends Omit<AiChatReply, 'sessionId'> {
  answer: string
  intent: string
  knowledgeId?: number
}

type Source = (user: User, question: string) => Answer | undefined

const MAX_ANSWER_LENGTH = 300
/** One matching word in a title is enough, or several elsewhere. */
const SURE_SCORE = 3
const MAX_SUGGESTIONS = 3
const USUAL_QUESTIONS = ['景区几点开门？', '推荐一条游览路线', '停车场怎么收费？']

const ORDER_NUMBER = /[a-z]{1,3}\d{8,}/i
const OWN_ORDER = /(我|查|看).{0,6}订单/
const HOW_TO = /怎么|怎样|如何/
const ASKS_FOR_ROUTE = /路线|怎么玩|怎么逛|好玩|攻略/
/** Ignored in questions for a route: "自驾路线" must not find the parking fees, nor "带老人" the free tickets. */
const TRAVEL_WORDS = /自驾|老人|学生|儿童/g
const WITH_CHILDREN = /小?孩子?|儿童|宝宝|小朋友|[带遛]娃/g
const SEVERAL_DAYS = /[二两三四五六七八九十\d]\s*[天日]/

/** Refuses questions with a word that the park's word list blocks. */
const blocked: Source = ({ scope }, question) => {
  const [hit] = hitsIn(scope, [question])
  if (hit?.level !== 'BLOCK') return undefined
  return {
    intent: 'SENSITIVE',
    answer: '这个问题我不能回答，请问我和游览有关的问题。',
    hitKnowledge: `sensitive:${hit.word}`,
  }
}

/** The fields of an order that the assistant shows. */
interface OrderSummary extends Pick<MyOrderRow, 'orderNo' | 'title' | 'statusText'> {
  kind?: string
  paidYuan?: number | string
}

const summaryOf = ({
  orderNo,
  title,
  statusText,
  bizTypeName,
  status,
  amountYuan,
}: MyOrderRow): OrderSummary => ({
  orderNo,
  title,
  statusText,
  kind: bizTypeName,
  paidYuan: status === EC_ORDER_STATUS_CODES.unpaid ? 0 : amountYuan,
})

/** Any order of the park, for staff who may see it on other pages too. */
function orderForStaff({ scope, hasRight }: User, orderNo: string): OrderSummary | undefined {
  const shopOrder = hasRight('ec:order:verify') && shopOrders(scope).find(orderNo)
  if (shopOrder) return summaryOf(shopRow(scope, shopOrder))
  const ticketOrder = hasRight('menu:order:list') && orderBook(scope).find(orderNo)
  if (!ticketOrder) return undefined
  const {
    ticketTypeName: title,
    statusDesc: statusText,
    payStatus,
    amountYuan,
  } = orderView(scope, ticketOrder)
  return { orderNo, title, statusText, kind: '门票', paidYuan: payStatus ? amountYuan : 0 }
}

/** Shows an order only to its owner and to staff. For other users it doesn't exist. */
const ownOrder: Source = (user, question) => {
  const orderNo = question.match(ORDER_NUMBER)?.[0].toUpperCase()
  if (!orderNo && (!OWN_ORDER.test(question) || HOW_TO.test(question))) return undefined
  const { scope, caller } = user
  if (!caller) return { intent: 'ORDER', answer: '登录后我才能查到您的订单，请在「我的」里登录后再问我。' }
  const ownOrders = ordersOf(scope, caller.userId).map(summaryOf)
  const order = orderNo
    ? (ownOrders.find((one) => one.orderNo === orderNo) ?? orderForStaff(user, orderNo))
    : ownOrders[0]
  if (!order) {
    const answer = orderNo
      ? `没有查到订单 ${orderNo}。我只能查您本人的订单，请核对订单号。`
      : '您还没有订单。可以在「商城」选购门票和服务。'
    return { intent: 'ORDER', answer }
  }
  return {
    intent: 'ORDER',
    answer: `${orderNo ? '这笔订单' : '您最近的一笔订单'}是「${order.title}」，目前${order.statusText}。`,
    hitKnowledge: `order:${order.orderNo}`,
    card: {
      orderNo: order.orderNo,
      statusDesc: order.statusText,
      productType: order.kind,
      payAmountYuan: order.paidYuan,
    },
  }
}

/** A short text as a whole; of a long one, the paragraph with most of the terms. */
function passageOf({ title, summary, content }: Knowledge, terms: string[]): string {
  const text = content || summary || ''
  if (!text) return `关于「${title}」有一段讲解视频，可以在游客中心观看。`
  if (text.length <= MAX_ANSWER_LENGTH) return text
  const fits = (paragraph: string) => terms.filter((term) => paragraph.toLowerCase().includes(term)).length
  const [best = text] = text.split(/\n+/).sort((a, b) => fits(b) - fits(a))
  return best.length > MAX_ANSWER_LENGTH ? `${best.slice(0, MAX_ANSWER_LENGTH)}…` : best
}

const firstSuggestions = (questions: string[]) => [...new Set(questions)].slice(0, MAX_SUGGESTIONS)

/** Other questions of the same category. */
const relatedTitles = (scope: Scope, { id, category }: Knowledge): string[] =>
  firstSuggestions(
    knowledge(scope)
      .where((one) => one.id !== id && !!category && one.category === category)
      .map(({ title }) => title),
  )

const fromKnowledge: Source = ({ scope }, question) => {
  const searchText = ASKS_FOR_ROUTE.test(question) ? question.replace(TRAVEL_WORDS, ' ') : question
  const { terms, hits } = search(scope, searchText)
  const [best, other] = hits
  if (!best) return undefined
  // Long questions need a higher score. A low one counts only if no other entry matches.
  const isTooWeak = best.score <= terms.length / 2 || (other && best.score < SURE_SCORE)
  if (isTooWeak) return undefined
  const { entry } = best
  return {
    intent: 'KNOWLEDGE',
    answer: passageOf(entry, terms),
    hitKnowledge: `${entry.sourceType === 'FAQ' ? 'faq' : 'kb'}:${entry.title}`,
    knowledgeId: entry.id,
    suggestions: relatedTitles(scope, entry),
  }
}

const visitorsToday: Source = ({ scope }, question) => {
  if (!/客流|人多|拥挤|多少人|排队/.test(question)) return undefined
  const { checkQty } = totalSales(scope, daysFrom(scope.day()))
  const time = formatDateTime(scope.now()).slice(11, 16)
  return {
    intent: 'CROWD',
    answer: checkQty
      ? `截至 ${time}，今天已有 ${checkQty} 人检票入园。`
      : `截至 ${time}，今天还没有游客检票入园。`,
    hitKnowledge: 'faq:今日客流',
  }
}

const transportLine: Source = ({ scope }, question) => {
  // "观光" alone doesn't mean the sightseeing bus; only "观光车" does.
  const words = wordsOf(question.replace(/观光(?!车)/g, ' ')).filter((word) => word.length > 1)
  const [line] = lines(scope).where(({ lineName }) => words.some((word) => lineName.includes(word)))
  return (
    line && {
      intent: 'TRANSIT',
      answer: `${line.lineName}：${line.intro}班次见「交通预约」。`,
      hitKnowledge: `faq:${line.lineName}`,
    }
  )
}

const openStops = (scope: Scope, { stops }: StoredRoute) =>
  stops.flatMap(({ poiId }) => guidePoints(scope).find(poiId) ?? []).filter(({ status }) => status === 1)

const route: Source = ({ scope }, question) => {
  if (!ASKS_FOR_ROUTE.test(question) && !question.includes('游览')) return undefined
  const terms = wordsOf(question.replace(WITH_CHILDREN, ' 亲子 ')).filter((term) => term.length > 1)
  const fits = ({ name, kind, description }: StoredRoute) =>
    terms.filter((term) => [name, kind, description].join().includes(term)).length
  const [best, ...others] = guideRoutes(scope)
    .where((one) => openStops(scope, one).length > 0)
    .sort((a, b) => fits(b) - fits(a))
  if (!best) return undefined
  const stops = openStops(scope, best).map(({ name }) => name)
  const more = SEVERAL_DAYS.test(question) ? '要玩几天，可以用「行程规划」排出每天的行程。' : ''
  return {
    intent: 'ROUTE',
    answer: `推荐「${best.name}」：${stops.join(' → ')}。${best.description ?? ''}${more}`,
    hitKnowledge: `route:${best.name}`,
    suggestions: firstSuggestions(others.flatMap(({ kind }) => (kind ? `推荐${kind}路线` : []))),
  }
}

const noAnswer = ({ scope }: User, question: string): Answer => {
  const phone = profileOf(scope)?.contactPhone
  const isChinese = /\p{Script=Han}/u.test(question)
  const answer = isChinese
    ? `这个问题我还不会回答。您可以换个说法${phone ? `，或拨打景区电话 ${phone}` : ''}。`
    : `Sorry, I can only answer questions in Chinese.${phone ? ` Please call ${phone} for help.` : ''}`
  return { intent: 'OTHER', answer, suggestions: USUAL_QUESTIONS }
}

export function answerTo(user: User, question: string): Answer {
  for (const source of [blocked, ownOrder, fromKnowledge, visitorsToday, transportLine, route]) {
    const answer = source(user, question)
    if (answer) return answer
  }
  return noAnswer(user, question)
}
