/*
 * Connects the costume routes to the rental rules and checks what clients send. Anyone may browse,
 * signed-in visitors may rent and see their own rentals, and changing styles takes the management
 * permission. The field tables check each value by itself; whatever depends on stored rentals or
 * on today's date is left to the booking code.
 */
import { formatYuan } from '../../../src/core/lib/money'
import {
  HANFU_CATEGORIES,
  HANFU_HOT_LEVELS,
  type HanfuOrderWrite,
  type HanfuStyleWrite,
} from '../../../src/core/records/ec/costumes'
import { allow, guests, signedIn, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import {
  day,
  flag,
  idIn,
  mobile,
  oneOf,
  optional,
  withMessage,
  text,
  integer,
  yuan,
  type Fields,
} from '../../core/input'
import { addTo, asAdded, changeIn, listOf, pageOf } from '../../core/lists'
import { ownRecords } from '../../core/ownRecords'
import {
  categoryCounts,
  isOffered,
  offeredStyle,
  removeStyle,
  rentals,
  rentCostume,
  costumes,
  styleView,
} from './costumeBook'

const style: Fields<HanfuStyleWrite> = {
  name: withMessage('请输入款式名称', text(60)),
  category: oneOf(HANFU_CATEGORIES),
  price: withMessage('请填写租赁价', yuan),
  deposit: withMessage('请填写押金', yuan),
  stock: withMessage('请填写库存', integer()),
  status: flag,
  coverImage: optional(text(300)),
  intro: optional(text(1000)),
  hotLevel: optional(oneOf(HANFU_HOT_LEVELS)),
}

/**
 * There is no upper limit for the quantity here, because it depends on the pieces left in the
 * chosen period; rentCostume checks that.
 */
const order: Fields<HanfuOrderWrite> = {
  hanfuId: idIn(costumes),
  startDate: withMessage('请选择取衣日期', day),
  days: withMessage('租期为 1 到 30 天', integer(1, 30)),
  qty: withMessage('请填写租赁数量', integer(1)),
  contactName: optional(text(40), ''),
  phone: withMessage('请输入正确的手机号', mobile),
}

function rent({ scope, user, read }: Call) {
  const { orderNo, startDate, amountYuan } = rentCostume(scope, user, read(order))
  return {
    orderNo,
    tip: `请于 ${startDate} 到码头街汉服馆取衣，应付 ${formatYuan(amountYuan)}（含押金）`,
  }
}

/**
 * The two lists differ in what stock means. Visitors get the pieces that are free today, managers
 * the total. With the visitors' view on the manage page, an edit would save today's free pieces as
 * the new total.
 */
export const costumeArea: Area = {
  ...guests({
    'GET /api/v1/ec/hanfu/list': listOf(costumes, {
      filterBy: ['category'],
      only: isOffered,
      order: asAdded,
      view: offeredStyle,
    }),
    'GET /api/v1/ec/hanfu/categories': ({ scope }) => categoryCounts(scope),
  }),
  ...signedIn({
    'POST /api/v1/ec/hanfu/order/create': rent,
    'GET /api/v1/ec/hanfu/order/my': listOf(ownRecords(rentals)),
  }),
  ...allow('ec:hanfu:manage', {
    'GET /api/v1/ec/hanfu/manage/page': pageOf(costumes, {
      search: ['name'],
      filterBy: ['category', 'status'],
      view: styleView,
    }),
    'POST /api/v1/ec/hanfu': addTo(costumes, style),
    'PUT /api/v1/ec/hanfu/{id}': changeIn(costumes, style),
    'DELETE /api/v1/ec/hanfu/{id}': removeStyle,
  }),
}
