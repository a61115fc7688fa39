/*
 * How the assistant answers: from what it was taught, the asker's own orders and the guide's routes. The first
 * source that knows something has the word.
 */
import { formatDateTime } from '../../../src/core/lib/dates'
import type { AiChatReply } from '../../../src/core/records/ec/assistant'
import type { MyOrderRow } from '../../../src/core/records/ec/orders'
import type { Call } from '../../core/call'
import type { Scope } from '../../core/world'
import { orderBook } from '../../orders/orderBook'
import { orderView } from '../../orders/orderViews'
import { daysFrom, totalSales } from '../../reports/salesSums'
import { lines } from '../bookings/transitBook'
import { points } from '../guide/pointBook'
import { routes, type KeptRoute } from '../guide/routeBook'
import { hitsIn } from '../nearby/wordBook'
import { ordersOf } from '../orders/ordersOf'
import { shopOrders } from '../orders/shopOrders'
import { shopRow } from '../orders/shopOrderViews'
import { profileOf } from '../platformInfo/companyBook'
import { knowledge, search, type Knowledge } from './knowledgeBook'
import { wordsOf } from './words'

/** Who asks: nobody in particular, a visitor, or somebody of the park. */
export type Asker = Pick<Call, 'scope' | 'caller' | 'may'>

export interface Answer extends Omit<AiChatReply, 'sessionId'> {
  answer: string
  intent: string
  knowledgeId?: number
}

type Source = (asker: Asker, question: string) => Answer | undefined

const LONGEST = 300
/** One word in a title, or several elsewhere. */
const SURE_SCORE = 3
const MOST_SUGGESTIONS = 3
const USUAL_QUESTIONS = ['景区几点开门？', '推荐一条游览路线', '停车场怎么收费？']

const ORDER_NUMBER = /[a-z]{1,3}\d{8,}/i
const OWN_ORDER = /(我|查|看).{0,6}订单/
const HOW_TO = /怎么|怎样|如何/
const WAY = /路线|怎么玩|怎么逛|好玩|攻略/
/** How and with whom somebody comes. Who asks for a way doesn't want to hear what parking costs, or who enters free. */
const COMING = /自驾|老人|学生|儿童/g
const WITH_CHILDREN = /小?孩子?|儿童|宝宝|小朋友|[带遛]娃/g
const SEVERAL_DAYS = /[二两三四五六七八九十\d]\s*[天日]/

/** What the park's library of words blocks is no question to answer. */
const blocked: Source = ({ scope }, question) => {
  const [hit] = hitsIn(scope, [question])
  if (hit?.level !== 'BLOCK') return undefined
  return {
    intent: 'SENSITIVE',
    answer: '这个问题我不能回答，请问我和游览有关的问题。',
    hitKnowledge: `sensitive:${hit.word}`,
  }
}

/** What of an order the assistant tells. */
interface Told extends Pick<MyOrderRow, 'orderNo' | 'title' | 'statusText'> {
  kind?: string
  paidYuan?: number | string
}

const toldOf = ({ orderNo, title, statusText, bizTypeName, status, amountYuan }: MyOrderRow): Told => ({
  ...{ orderNo, title, statusText, kind: bizTypeName },
  paidYuan: status === 0 ? 0 : amountYuan,
})

/** Any order of the park, for those who may look it up elsewhere as well. */
function orderForStaff({ scope, may }: Asker, orderNo: string): Told | undefined {
  const shopOrder = may('ec:order:verify') && shopOrders(scope).find(orderNo)
  if (shopOrder) return toldOf(shopRow(scope, shopOrder))
  const ticketOrder = may('menu:order:list') && orderBook(scope).find(orderNo)
  if (!ticketOrder) return undefined
  const {
    ticketTypeName: title,
    statusDesc: statusText,
    payStatus,
    amountYuan,
  } = orderView(scope, ticketOrder)
  return { orderNo, title, statusText, kind: '门票', paidYuan: payStatus ? amountYuan : 0 }
}

/** An order is told only to whom it belongs, and to staff. To others it doesn't exist. */
const ownOrder: Source = (asker, question) => {
  const orderNo = question.match(ORDER_NUMBER)?.[0].toUpperCase()
  if (!orderNo && (!OWN_ORDER.test(question) || HOW_TO.test(question))) return undefined
  const { scope, caller } = asker
  if (!caller) return { intent: 'ORDER', answer: '登录后我才能查到您的订单，请在「我的」里登录后再问我。' }
  const own = ordersOf(scope, caller.userId).map(toldOf)
  const order = orderNo
    ? (own.find((one) => one.orderNo === orderNo) ?? orderForStaff(asker, orderNo))
    : own[0]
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

/** Of a long text the paragraph that has most of the words. */
function passageOf({ title, summary, content }: Knowledge, terms: string[]): string {
  const text = content || summary || ''
  if (!text) return `关于「${title}」有一段讲解视频，可以在游客中心观看。`
  if (text.length <= LONGEST) return text
  const fits = (paragraph: string) => terms.filter((term) => paragraph.toLowerCase().includes(term)).length
  const [best = text] = text.split(/\n+/).sort((a, b) => fits(b) - fits(a))
  return best.length > LONGEST ? `${best.slice(0, LONGEST)}…` : best
}

const someOf = (questions: string[]) => [...new Set(questions)].slice(0, MOST_SUGGESTIONS)

/** What else people ask about the same. */
const titlesBeside = (scope: Scope, { id, category }: Knowledge): string[] =>
  someOf(
    knowledge(scope)
      .where((one) => one.id !== id && !!category && one.category === category)
      .map(({ title }) => title),
  )

const taught: Source = ({ scope }, question) => {
  const { terms, hits } = search(scope, WAY.test(question) ? question.replace(COMING, ' ') : question)
  const [best, other] = hits
  // What nothing else speaks of is known from a single word.
  if (!best || best.score <= terms.length / 2 || (other && best.score < SURE_SCORE)) return undefined
  const { entry } = best
  return {
    intent: 'KNOWLEDGE',
    answer: passageOf(entry, terms),
    hitKnowledge: `${entry.sourceType === 'FAQ' ? 'faq' : 'kb'}:${entry.title}`,
    knowledgeId: entry.id,
    suggestions: titlesBeside(scope, entry),
  }
}

const crowd: Source = ({ scope }, question) => {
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

const ride: Source = ({ scope }, question) => {
  // The sightseeing bus is meant only by its whole name.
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

const openStops = (scope: Scope, { stops }: KeptRoute) =>
  stops.flatMap(({ poiId }) => points(scope).find(poiId) ?? []).filter(({ status }) => status === 1)

const route: Source = ({ scope }, question) => {
  if (!WAY.test(question) && !question.includes('游览')) return undefined
  const terms = wordsOf(question.replace(WITH_CHILDREN, ' 亲子 ')).filter((term) => term.length > 1)
  const fits = ({ name, kind, description }: KeptRoute) =>
    terms.filter((term) => [name, kind, description].join().includes(term)).length
  const [best, ...others] = routes(scope)
    .where((one) => openStops(scope, one).length > 0)
    .sort((a, b) => fits(b) - fits(a))
  if (!best) return undefined
  const stops = openStops(scope, best).map(({ name }) => name)
  const more = SEVERAL_DAYS.test(question) ? '要玩几天，可以用「行程规划」排出每天的行程。' : ''
  return {
    intent: 'ROUTE',
    answer: `推荐「${best.name}」：${stops.join(' → ')}。${best.description ?? ''}${more}`,
    hitKnowledge: `route:${best.name}`,
    suggestions: someOf(others.flatMap(({ kind }) => (kind ? `推荐${kind}路线` : []))),
  }
}

const nothingKnown = ({ scope }: Asker, question: string): Answer => {
  const phone = profileOf(scope)?.contactPhone
  const isChinese = /\p{Script=Han}/u.test(question)
  const answer = isChinese
    ? `这个问题我还不会回答。您可以换个说法${phone ? `，或拨打景区电话 ${phone}` : ''}。`
    : `Sorry, I can only answer questions in Chinese.${phone ? ` Please call ${phone} for help.` : ''}`
  return { intent: 'OTHER', answer, suggestions: USUAL_QUESTIONS }
}

export function answerTo(asker: Asker, question: string): Answer {
  for (const source of [blocked, ownOrder, taught, crowd, ride, route]) {
    const answer = source(asker, question)
    if (answer) return answer
  }
  return nothingKnown(asker, question)
}
