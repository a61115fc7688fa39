/*
 * Connects the guide book with the routes for visitors and staff. The readers check the form of
 * each field and supply defaults; rules that depend on other records, such as a guide's free
 * hours, are left to `bookGuide` and `removeGuide`. Guests may see the active guides, signed-in
 * visitors book and see their own bookings, and staff need a right to manage the guides.
 */
import { formatYuan } from '../../../src/core/lib/money'
import {
  GUIDE_CERT_TYPES,
  GUIDE_SERVICE_SLOTS,
  type GuideOrderWrite,
  type TourGuideWrite,
} from '../../../src/core/records/ec/tourGuides'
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
  type Reader,
} from '../../core/input'
import { addTo, asAdded, changeIn, listOf, pageOf } from '../../core/lists'
import { ownRecords } from '../../core/ownRecords'
import { refuse } from '../../core/refusal'
import { bookGuide, guideOrders, guides, guideView, removeGuide } from './guideBook'

/**
 * Takes numbers only, so a rating sent as text is refused, as is NaN, which fails both
 * comparisons. Fractions such as 4.9 pass.
 */
const rating: Reader<number> = (value) =>
  typeof value === 'number' && value >= 0 && value <= 5 ? value : refuse('评分为 0 到 5')

const guide: Fields<TourGuideWrite> = {
  name: withMessage('请输入姓名', text(40)),
  staffNo: withMessage('请输入工号', text(40)),
  certType: optional(oneOf(GUIDE_CERT_TYPES)),
  certNo: optional(text(60)),
  languages: optional(text(200)),
  phone: optional(text(11)),
  price: withMessage('请填写价格', yuan),
  rating,
  serviceCount: integer(),
  status: flag,
  avatar: optional(text(300)),
  certImage: optional(text(300)),
  intro: optional(text(1000)),
}

/**
 * `idIn` ties the id to the guide book, but a guide who takes no bookings gets past this point and
 * is refused in `bookGuide`.
 */
const order: Fields<GuideOrderWrite> = {
  guideId: idIn(guides),
  contactName: optional(text(40), ''),
  phone: withMessage('请输入正确的手机号', mobile),
  serviceDate: withMessage('请选择服务日期', day),
  serviceTime: withMessage('请选择服务时段', oneOf(GUIDE_SERVICE_SLOTS)),
  qty: withMessage('服务人数为 1 到 20 人', integer(1, 20)),
  remark: optional(text(200), ''),
}

function book({ scope, user, read }: Call) {
  // The booking is already stored when the message is put together, and the message quotes the
  // stored amount.
  const { guideName, serviceDate, serviceTime, amountYuan } = bookGuide(scope, user, read(order))
  return {
    tip: `预约成功，${guideName} 将于 ${serviceDate} ${serviceTime} 为您服务，应付 ${formatYuan(amountYuan)}`,
  }
}

/**
 * Each route gets its access from the group it is spread from, so moving a line between groups
 * changes who may call it. The public list leaves out guides whose status isn't 1, while the
 * staff's page includes them. Deletion has its own function because of the check for open
 * bookings.
 */
export const tourGuideArea: Area = {
  'GET /api/v1/ec/guide/list': guests(
    listOf(guides, { only: ({ status }) => status === 1, order: asAdded, view: guideView }),
  ),
  ...signedIn({
    'POST /api/v1/ec/guide/order/create': book,
    'GET /api/v1/ec/guide/order/my': listOf(ownRecords(guideOrders)),
  }),
  ...allow('ec:tourguide:manage', {
    'GET /api/v1/ec/guide/manage/page': pageOf(guides, {
      search: ['name', 'staffNo'],
      filterBy: ['status'],
      view: guideView,
    }),
    'POST /api/v1/ec/guide': addTo(guides, guide),
    'PUT /api/v1/ec/guide/{id}': changeIn(guides, guide),
    'DELETE /api/v1/ec/guide/{id}': removeGuide,
  }),
}
