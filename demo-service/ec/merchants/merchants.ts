import { signedIn, type Area } from '../../core/access'
import { own } from '../../core/own'
import { refuse } from '../../core/refusal'
import { merchants } from './merchantBook'

const mine = own(merchants)

export const merchantArea: Area = {
  'GET /api/v1/ec/merchant/me': signedIn((call) => mine(call).all()[0] ?? refuse('当前账号没有关联商家')),
}
