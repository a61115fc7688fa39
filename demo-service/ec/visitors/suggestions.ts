/*
 * Lets visitors send feedback and list their own, and lets holders of ec:suggestion:manage page
 * through all of it and reply. Both sides use the same table, visitors through the ownRecords
 * wrapper and staff directly, so a reply and its new status appear in the visitor's list.
 */
import {
  SUGGESTION_STATUS,
  SUGGESTION_TYPES,
  type SuggestionReply,
  type SuggestionWrite,
} from '../../../src/core/records/ec/visitors'
import { allow, signedIn, type Area } from '../../core/access'
import { oneOf, optional, withMessage, text, type Fields } from '../../core/input'
import { listOf, recordFrom, pageOf } from '../../core/lists'
import { ownRecords } from '../../core/ownRecords'
import { suggestions, suggestionView } from './suggestionBook'

const suggestionFields: Fields<SuggestionWrite> = {
  type: oneOf(SUGGESTION_TYPES) as Fields<SuggestionWrite>['type'],
  title: withMessage('标题为 1 到 50 字', text(50)),
  content: withMessage('内容为 1 到 500 字', text(500)),
  contact: withMessage('联系方式最多 30 字', optional(text(30))),
}

const replyFields: Fields<SuggestionReply> = {
  reply: withMessage('回复内容为 1 到 500 字', text(500)),
  status: oneOf(SUGGESTION_STATUS) as Fields<SuggestionReply>['status'],
}

const mine = ownRecords(suggestions)

export const suggestionArea: Area = {
  ...signedIn({
    'GET /api/v1/ec/member/suggestion/my': listOf(mine, { filterBy: ['type'], view: suggestionView }),
    'POST /api/v1/ec/member/suggestion': (call) => {
      // Status and time come after the fields that were read, so a new entry starts with status 0
      // and the service's time.
      mine(call).add({ ...call.read(suggestionFields), status: 0, createTime: call.scope.time() })
    },
  }),
  ...allow('ec:suggestion:manage', {
    'GET /api/v1/ec/member/suggestion/page': pageOf(suggestions, {
      filterBy: ['type', 'status'],
      view: suggestionView,
    }),
    'PUT /api/v1/ec/member/suggestion/{id}/reply': (call) => {
      // The reply is read before the row is changed, so refused input leaves it untouched. A
      // second reply overwrites the first and its time.
      Object.assign(recordFrom(suggestions, call), call.read(replyFields), { replyTime: call.scope.time() })
    },
  }),
}
