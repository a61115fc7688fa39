import {
  SUGGESTION_STATUS,
  SUGGESTION_TYPES,
  type SuggestionReply,
  type SuggestionWrite,
} from '../../../src/core/records/ec/visitors'
import { allow, signedIn, type Area } from '../../core/access'
import { oneOf, optional, saying, text, type Fields } from '../../core/input'
import { listOf, named, pageOf } from '../../core/kept'
import { own } from '../../core/own'
import { suggestions, suggestionView } from './suggestionBook'

const written: Fields<SuggestionWrite> = {
  type: oneOf(SUGGESTION_TYPES) as Fields<SuggestionWrite>['type'],
  title: saying('标题为 1 到 50 字', text(50)),
  content: saying('内容为 1 到 500 字', text(500)),
  contact: saying('联系方式最多 30 字', optional(text(30))),
}

const answer: Fields<SuggestionReply> = {
  reply: saying('回复内容为 1 到 500 字', text(500)),
  status: oneOf(SUGGESTION_STATUS) as Fields<SuggestionReply>['status'],
}

const mine = own(suggestions)

export const suggestionArea: Area = {
  ...signedIn({
    'GET /api/v1/ec/member/suggestion/my': listOf(mine, { same: ['type'], view: suggestionView }),
    'POST /api/v1/ec/member/suggestion': (call) => {
      mine(call).add({ ...call.read(written), status: 0, createTime: call.scope.time() })
    },
  }),
  ...allow('ec:suggestion:manage', {
    'GET /api/v1/ec/member/suggestion/page': pageOf(suggestions, {
      same: ['type', 'status'],
      view: suggestionView,
    }),
    'PUT /api/v1/ec/member/suggestion/{id}/reply': (call) => {
      Object.assign(named(suggestions, call), call.read(answer), { replyTime: call.scope.time() })
    },
  }),
}
