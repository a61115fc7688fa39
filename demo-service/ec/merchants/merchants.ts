import { signedIn, type Area } from '../../core/access'
import { shopOf } from './merchantBook'

export const merchantArea: Area = {
  'GET /api/v1/ec/merchant/me': signedIn(shopOf),
}
