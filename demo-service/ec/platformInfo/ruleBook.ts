/*
 * Holds the rule articles that visitors read and the office manages, starting from built-in seeds.
 * The store fills in defaults for the seeds, and two views are cut from its records: a visitor's
 * article with the full text, and an office row without it. The visitors' list takes published
 * rules in sort order and adds the number of articles in each category.
 */
import { fromTable } from '../../../src/core/records/common'
import {
  RULE_CATEGORIES,
  type AdminRule,
  type RuleArticle,
  type RuleCategory,
  type RuleListReply,
} from '../../../src/core/records/ec/platformInfo'
import { by } from '../../core/lists'
import { records, type ScopeOrCall } from '../../core/world'

/**
 * The list type leaves the text, position and status optional; a stored rule must have all three,
 * because sorting, filtering and the article view rely on them.
 */
export type Rule = AdminRule & Required<Pick<AdminRule, 'content' | 'sortOrder' | 'status'>>

const seeds: Array<Partial<Rule> & { content: string }> = [
  {
    ruleCode: 'RULE_ORDER',
    category: 'ORDER',
    title: '门票购买与实名规则',
    summary: '每个证件每天最多 3 张，下单后 15 分钟内支付',
    content: `同一证件每天最多购买 3 张门票，实名制入园日为 1 张，预约项目的名额一并计算。

下单后请在 15 分钟内完成支付。逾期未支付的订单会自动取消，名额同时释放。

实名票需填写每位游客的真实姓名和证件号码，提交后请核对无误再支付。`,
    version: 'V2.1',
  },
  {
    ruleCode: 'RULE_REFUND',
    category: 'REFUND',
    title: '退票与改期规则',
    summary: '未使用的门票可以退款，已入园的不退',
    content: `未使用的门票可在「我的订单」中申请退款，款项按原支付方式退回。

已核销入园的门票不能退款或改期。一张订单中有多张门票时，可以只退未使用的部分。

因天气或设备原因临时闭园的，当日未入园的门票全额退款。`,
    version: 'V2.0',
  },
  {
    ruleCode: 'RULE_ENTRY',
    category: 'ENTRY',
    title: '入园须知',
    summary: '凭二维码或身份证入园，请按预约日期和时段到达',
    content: `请在门票所示的日期和时段内，凭订单二维码或本人身份证在闸机入园。

潮间带礁石湿滑，请穿防滑鞋，并在广播提醒涨潮后及时离开赶海区。

园内禁止采集岩石标本、使用明火和未经许可放飞无人机。`,
    version: 'V1.3',
  },
  {
    ruleCode: 'RULE_MEMBER',
    category: 'VIP',
    title: '会员账户与积分规则',
    summary: '先用赠送金，再用本金；1 积分抵 1 分钱',
    content: `会员账户支付时先扣赠送金，再扣充值本金。积分只在您勾选「积分抵扣」时使用，1 积分抵 1 分钱。

会员卡遗失后请尽快挂失，挂失期间账户不能支付，余额不受影响。`,
    version: 'V1.1',
  },
  {
    ruleCode: 'RULE_PRIVACY',
    category: 'PRIVACY',
    title: '个人信息保护说明',
    summary: '证件号码只用于实名购票与入园核验',
    content: `我们只收集购票、预约和入园所需的姓名、手机号码和证件号码，并仅用于这些用途。

您可以随时在「常用出行人」中修改或删除已保存的信息。

展示给其他游客的姓名和手机号码均会隐去一部分。`,
    version: 'V1.2',
  },
  {
    ruleCode: 'RULE_COMPLAINT',
    category: 'COMPLAINT',
    title: '投诉与建议处理办法',
    summary: '在「我的」页提交，处理结果会回复给您',
    content: `请在「我的」页的「投诉建议」中说明时间、地点和经过，也可以拨打客服电话 0574-66180000。

工作人员核实后会在原处回复，您可以随时查看处理进度。`,
    version: 'V1.0',
  },
  {
    ruleCode: 'RULE_LOST',
    category: 'OTHER',
    title: '失物招领',
    summary: '拾到的物品统一存放在游客中心',
    content: `园内拾到的物品统一交到游客中心咨询台，凭有效证件和物品特征领取。

超过 90 天无人认领的物品移交当地公安机关。`,
    version: 'V1.0',
  },
  {
    ruleCode: 'RULE_PET',
    category: 'ENTRY',
    title: '携带宠物入园规则（征求意见）',
    summary: '拟开放滨海步道，尚未发布',
    content: `拟在每周一至周四开放滨海步道，宠物须全程牵绳，主人负责清理粪便。`,
    version: 'V0.9',
    status: 0,
  },
]

/**
 * The seed is spread last, so its own values win over these defaults. The first seven rules get
 * status 1, positions 10 to 70, and day offsets from -200 to -80. The eighth keeps its own status
 * 0 and gets position 80 and offset 30.
 */
export const ruleArticles = records<Rule>(
  'id',
  (scope) =>
    seeds.map((rule, index) => ({
      status: 1,
      sortOrder: (index + 1) * 10,
      effectiveDate: scope.day(rule.status === 0 ? 30 : index * 20 - 200),
      ...rule,
    })),
  '规则不存在或已删除',
)

/**
 * An unknown category code is shown as it is, so a label is never blank for lack of a table entry.
 */
const categoryText = (code: RuleCategory) => fromTable(RULE_CATEGORIES, code) ?? code

/** Only the fields that visitors see. */
const articleOf = ({ id, category, title, summary, content, version, effectiveDate }: Rule): RuleArticle => ({
  id,
  category,
  categoryText: categoryText(category),
  title,
  summary,
  content,
  version,
  effectiveDate,
})

/** For the office's list, which doesn't show the whole text. */
export const rowOf = ({ content: _, ...rule }: Rule): AdminRule => ({
  ...rule,
  categoryText: categoryText(rule.category),
})

/**
 * Unpublished rules drop out before anything is counted, so they show up neither as items nor in
 * the category totals.
 */
export function published(scopeOrCall: ScopeOrCall, category?: string): RuleListReply {
  const articles = ruleArticles(scopeOrCall)
    .where(({ status }) => status === 1)
    .sort(by('sortOrder'))
    .map(articleOf)
  // Counts run over all published articles, not the chosen category, so the other categories keep
  // their numbers while one is selected. With the seeds, ENTRY counts 1: its second rule has
  // status 0. Categories that count 0 are left out of the reply.
  const countOf = (code: string) => articles.filter((article) => article.category === code).length
  return {
    items: articles.filter((article) => !category || article.category === category),
    categories: Object.entries(RULE_CATEGORIES)
      .map(([code, text]) => ({ code, text, count: countOf(code) }))
      .filter(({ count }) => count),
  }
}
