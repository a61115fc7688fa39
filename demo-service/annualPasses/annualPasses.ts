/*
 * Serves the annual pass endpoints: signed-in users buy passes and manage their own, and holders
 * of one extra right manage everyone's. A request's input is read and checked here, the rules in
 * `passBook` change the stored pass in place, and a view function turns the result into the reply
 * with names and certificate numbers masked. Passes live in the records of the call's scope, and
 * some steps on them fall due with time. Handlers that touch passes therefore run `applyDueSteps`
 * first, either directly or through `passOf`.
 */
import { formatDate } from '../../src/core/lib/dates'
import {
  PASS_MODES,
  PASS_STATUS,
  PASS_VALID_TYPES,
  type AnnualPassOrderReply,
  type AnnualPassProduct,
  type AnnualPassProductWrite,
  type AnnualPassRecord,
  type PassEntryRecord,
  type PassFamilyMember,
} from '../../src/core/records/annualPasses'
import { RELATIONS } from '../../src/core/records/cards'
import { plainCertNo } from '../../src/core/lib/typed'
import { allow, signedIn, type Area } from '../core/access'
import type { Call, Handler } from '../core/call'
import {
  flag,
  id,
  idIn,
  mobile,
  oneOf,
  optional,
  withMessage,
  text,
  integer,
  yesNo,
  type Fields,
  type Reader,
} from '../core/input'
import { addTo, filtered, listOf, recordFrom, paged } from '../core/lists'
import { refuse } from '../core/refusal'
import { isIdNumber, maskId, maskName } from '../core/visitors'
import type { Scope } from '../core/world'
import { gates, scenicAreas } from '../scenic/scenicAreas'
import {
  addMember,
  annualPasses,
  applyDueSteps,
  checkFamilyChange,
  entriesLeft,
  expirePasses,
  familyOf,
  freezePass,
  handleManually,
  holderOf,
  orderPass,
  passProducts,
  paymentOf,
  pollIssue,
  refundPass,
  removeMember,
  type AnnualPass,
  type PassEntry,
  type PassMember,
  type PassProduct,
} from './passBook'

/**
 * Besides guarding the second group of routes, this right widens the first: its holders can open
 * passes of other users and list products that aren't on sale.
 */
const MANAGE = 'annual:pass:manage'

/** Entries are synchronised at night, so those of today aren't shown yet. */
const isEntrySynced = (scope: Scope, { time }: PassEntry) => formatDate(time) < scope.day()

function passView(scope: Scope, pass: AnnualPass): AnnualPassRecord {
  const { passNo, product, status, prevStatus, entries, validStart = '', validEnd = '' } = pass
  const { name, certNo } = holderOf(pass)
  // Days are compared as text, which works because they start with the year. A pass valid from
  // 2025-03-10 is pending on that day and synchronised from 2025-03-11. Without a start day it
  // stays pending.
  const isSynced = !!validStart && validStart < scope.day()
  return {
    id: passNo,
    passNo,
    productName: product.productName,
    status,
    statusText: PASS_STATUS[status],
    prevStatusText: prevStatus && PASS_STATUS[prevStatus],
    realnameText: product.needRealname ? '已实名绑定' : '未绑定实名',
    holderNameMask: maskName(name),
    holderCertMask: maskId(certNo),
    validStart,
    validEnd,
    validTypeText: PASS_VALID_TYPES[product.validType],
    usedTimes: entries.length,
    totalTimes: product.totalTimes,
    remainTimes: entriesLeft(pass) ?? '不限次',
    issueRetry: pass.issueRetry,
    issueMsg: pass.issueMsg,
    syncStatus: isSynced ? '已同步' : '待同步',
    lastSyncDate: isSynced ? scope.day() : '',
    memberCount: familyOf(pass).length,
  }
}

/**
 * The phone number is left out of the reply, and the certificate number leaves only masked.
 */
const memberView = ({ id, name, certNo, relation, status }: PassMember): PassFamilyMember => ({
  id,
  memberName: maskName(name),
  certNoMask: maskId(certNo),
  relation,
  status,
  isPrimary: relation === 'SELF' ? 1 : 0,
})

/**
 * An entry stores only the id of its gate, and the scenic area is found through that gate. If the
 * gate isn't found, both names stay undefined and the entry is still listed.
 */
function entryView(scope: Scope, { time, gateId, memberId }: PassEntry): PassEntryRecord {
  const gate = gates(scope).find(gateId)
  return {
    checkNo: `HY${time}${memberId}`,
    entryDate: formatDate(time),
    spotName: scenicAreas(scope).find(gate?.scenicId)?.name,
    gateName: gate?.name,
  }
}

const productView = (product: PassProduct): AnnualPassProduct => ({
  ...product,
  passModeText: PASS_MODES[product.passMode],
  validTypeText: PASS_VALID_TYPES[product.validType],
})

/** The requested pass. It doesn't exist for users other than its owner and the administrators of passes. */
function passOf(call: Call): AnnualPass {
  // Must come before the lookup's result is used: a pass paid two minutes ago could otherwise
  // still count as being issued, and the checks that follow would judge an outdated status.
  applyDueSteps(call.scope)
  const pass = recordFrom(annualPasses, call)
  // The text is the one `annualPasses` is declared with for a missing record, so the reply doesn't
  // reveal that another user's pass number exists.
  return pass.userId === call.user.userId || call.hasRight(MANAGE) ? pass : refuse('年卡不存在')
}

/** Makes a handler that changes a pass and returns it. */
const changing =
  (change: (call: Call, pass: AnnualPass) => void): Handler =>
  (call) => {
    const pass = passOf(call)
    change(call, pass)
    return passView(call.scope, pass)
  }

/** Makes a handler that changes the members of a pass and returns them. */
const changingFamily =
  (change: (call: Call, pass: AnnualPass) => void): Handler =>
  (call) => {
    const pass = passOf(call)
    // Runs before `change` reads the input, so a frozen or ended pass is refused for its state,
    // whatever the fields contain.
    checkFamilyChange(call.scope, pass)
    change(call, pass)
    return familyOf(pass).map(memberView)
  }

/** Screens also send the user's id, which must be that of the signed-in user. */
function checkUser({ user, input }: Call): void {
  // A missing id counts as the user's own. For user 7, "7" passes, while "8" and "abc" (NaN, which
  // equals nothing) are refused.
  if (Number(input.userId ?? user.userId) !== user.userId) refuse('只能查看和办理本人的年卡')
}

function myPasses(call: Call): AnnualPassRecord[] {
  const { scope, user } = call
  checkUser(call)
  applyDueSteps(scope)
  // `paymentOf` has a side effect: it starts a payment for an unpaid pass that has none, so
  // listing passes also renews expired payments. For other passes it returns undefined, and
  // spreading that adds nothing.
  return annualPasses(scope)
    .where(({ userId }) => userId === user.userId)
    .reverse()
    .map((pass) => ({ ...passView(scope, pass), ...paymentOf(scope, pass) }))
}

const personName = withMessage('请填写姓名与身份证号', text(40))
/**
 * `personName` reads the value first, so a missing number gets the message that asks for name and
 * number. The result is the output of `plainCertNo`; `orderPass` and `addMember` compare numbers
 * exactly, so both need this one form.
 */
const idCard: Reader<string> = (value, name, call) => {
  const number = plainCertNo(personName(value, name, call))
  return isIdNumber(number) ? number : refuse('身份证号不正确，请核对')
}

function create(call: Call): AnnualPassOrderReply {
  const { scope, user } = call
  checkUser(call)
  applyDueSteps(scope)
  const { productId, orderNo, holderName, certNo } = call.read({
    productId: idIn(passProducts),
    orderNo: text(40),
    holderName: personName,
    certNo: idCard,
  })
  const product = passProducts(scope).get(productId)
  const holder = { name: holderName, certNo }
  // Repeating an order number returns the user's existing pass instead of a second one. If that
  // pass has left the unpaid status, the reply holds just its number, without payment data.
  const pass = orderPass(scope, { userId: user.userId, orderNo, product, holder })
  return { passNo: pass.passNo, ...paymentOf(scope, pass) }
}

const member: Fields<Pick<PassMember, 'name' | 'certNo' | 'phone' | 'relation'>> = {
  name: personName,
  certNo: idCard,
  phone: withMessage('手机号不正确', optional(mobile, '')),
  relation: oneOf(RELATIONS),
}

const product: Fields<AnnualPassProductWrite> = {
  productName: withMessage('请填写产品名称', text(40)),
  passMode: oneOf(PASS_MODES),
  // Depends on another field, so it looks at the raw input for the mode. Outside LIMITED, a
  // submitted 12 is dropped and null is stored, which `entriesLeft` treats as unlimited.
  totalTimes: (value, name, call) =>
    call.input.passMode === 'LIMITED'
      ? withMessage('总次数应为 1 到 999', integer(1, 999))(value, name, call)
      : null,
  validType: oneOf(PASS_VALID_TYPES),
  priceCent: withMessage('年卡售价应大于 0 元', integer(1)),
  maxMembers: withMessage('最多成员数应为 1 到 20', integer(1, 20)),
  needRealname: flag,
  status: flag,
}

function poll({ scope }: Call, pass: AnnualPass): void {
  // `pollIssue` doesn't check the status itself: it activates a pass without an issue fault and
  // restarts its validity. Without this line, polling could revive a refunded pass.
  if (pass.status !== 'ISSUING') refuse(`年卡${PASS_STATUS[pass.status]}，无需轮询出票`)
  pollIssue(scope, pass)
}

function page(call: Call) {
  const { scope, query } = call
  applyDueSteps(scope)
  // The list joins the values that mean "no filter" with the pass's own status. ALL, an empty or
  // an absent status thus keeps every pass, and ACTIVE keeps the active ones.
  const passes = annualPasses(scope)
    .where(({ status }) => ['ALL', '', undefined, status].includes(query.status))
    .map((pass) => ({ pass, passNo: pass.passNo, ...holderOf(pass) }))
  // The search runs on the unmasked name and certificate number, which is why they are copied next
  // to the pass. Only `pass` goes on to the view.
  const rows = filtered(passes, call, { search: ['passNo', 'name', 'certNo'] })
  return paged(rows, call, ({ pass }) => passView(scope, pass))
}

function summary({ scope }: Call) {
  applyDueSteps(scope)
  // A status without passes is absent rather than 0. Passes count by stored status, so one past
  // its last day stays under ACTIVE until `expirePasses` has run.
  const byStatus: Record<string, number> = {}
  for (const { status } of annualPasses(scope).all()) byStatus[status] = (byStatus[status] ?? 0) + 1
  return { byStatus }
}

export const annualPassArea: Area = {
  ...signedIn({
    'GET /api/v1/annual/pass/product': listOf(passProducts, {
      // Query values are text, hence the comparison with 'true'. Staff can ask for the visitors'
      // selection with it.
      only: ({ status }, call) => status === 1 || (call.query.onlyOnSale !== 'true' && call.hasRight(MANAGE)),
      view: productView,
    }),
    'GET /api/v1/annual/pass/my': myPasses,
    'POST /api/v1/annual/pass/create': create,
    'GET /api/v1/annual/pass/family': (call) => familyOf(passOf(call)).map(memberView),
    'GET /api/v1/annual/pass/detail': (call) => {
      // Uses `members` rather than `familyOf`, so removed members appear too, with status 0.
      const { members, entries } = passOf(call)
      return {
        family: members.map(memberView),
        entries: entries
          .filter((entry) => isEntrySynced(call.scope, entry))
          .map((entry) => entryView(call.scope, entry))
          .reverse(),
      }
    },
    'POST /api/v1/annual/pass/family/add': changingFamily(({ scope, read }, pass) =>
      addMember(scope, pass, read(member)),
    ),
    'POST /api/v1/annual/pass/family/remove': changingFamily(({ read }, pass) =>
      removeMember(pass, read({ memberId: id }).memberId),
    ),
    'POST /api/v1/annual/pass/refund': changing(({ scope }, pass) => refundPass(scope, pass)),
  }),
  ...allow(MANAGE, {
    'GET /api/v1/annual/pass/summary': summary,
    'GET /api/v1/annual/pass/page': page,
    'POST /api/v1/annual/pass/poll': changing(poll),
    'POST /api/v1/annual/pass/freeze': changing(({ scope, read }, pass) =>
      freezePass(scope, pass, read({ freeze: yesNo }).freeze),
    ),
    'POST /api/v1/annual/pass/manual': changing(({ scope, read }, pass) =>
      handleManually(scope, pass, read({ action: oneOf(['RETRY', 'REFUND'] as const) }).action),
    ),
    'POST /api/v1/annual/pass/expire': ({ scope }) => {
      // A due poll can activate a pass that is already past its end: a calendar-year pass paid
      // late on 31 December but first polled on 1 January is dated back to the due minute, and
      // expires in this same call.
      applyDueSteps(scope)
      return { expired: expirePasses(scope) }
    },
    'POST /api/v1/annual/pass/product/save': addTo(passProducts, product),
  }),
}
