/*
 * Serves the caller's delivery addresses and moves the default mark between them. Saving and
 * deleting change the table first and then look at what it holds, to decide whether makeDefault
 * has to rewrite the marks.
 */
import type { AddressWrite } from '../../../src/core/records/ec/visitors'
import { signedIn, type Area } from '../../core/access'
import type { Call, Handler } from '../../core/call'
import { flag, mobile, optional, withMessage, text, type Fields } from '../../core/input'
import { asAdded, listOf, recordFrom, removeFrom } from '../../core/lists'
import { addressView, myAddresses, type OwnAddress } from './addressBook'

const address: Fields<AddressWrite> = {
  receiverName: withMessage('请填写完整的收货信息', text(40)),
  receiverPhone: withMessage('手机号格式不正确', mobile),
  province: withMessage('请填写完整的收货信息', text(20)),
  city: withMessage('请填写完整的收货信息', text(20)),
  district: optional(text(20), ''),
  detailAddress: optional(text(120), ''),
  isDefault: flag,
}

function makeDefault(call: Call, chosen: OwnAddress): void {
  // Compares objects, not ids, so chosen must be the stored row itself. A copy would match nothing
  // and leave all addresses at 0.
  for (const one of myAddresses(call).all()) one.isDefault = one === chosen ? 1 : 0
}

/** After the default address is deleted, the first of the others takes its place. */
function removeAddress(call: Call): void {
  removeFrom(myAddresses)(call)
  const left = myAddresses(call).all()
  // Nothing happens when no address is left or the default is still there. If the marks were 1, 0,
  // 0 and the first address is deleted, the next one gets the 1.
  if (left[0] && !left.some(({ isDefault }) => isDefault)) makeDefault(call, left[0])
}

/** Only one address is the default: the last one that was saved as default, or the only address. */
const keepingOneDefault =
  (save: (call: Call) => OwnAddress): Handler =>
  (call) => {
    const saved = save(call)
    // The saved address is already counted here, so a visitor's first address gives a length of 1
    // and becomes the default even when it was sent without the mark.
    if (saved.isDefault || myAddresses(call).all().length === 1) makeDefault(call, saved)
  }

export const visitorArea: Area = signedIn({
  'GET /api/v1/ec/address': listOf(myAddresses, {
    order: asAdded,
    view: addressView,
  }),
  'POST /api/v1/ec/address': keepingOneDefault((call) => myAddresses(call).add(call.read(address))),
  'PUT /api/v1/ec/address/{id}': keepingOneDefault((call) =>
    myAddresses(call).change(call.params.id, call.read(address)),
  ),
  'PUT /api/v1/ec/address/{id}/default': (call) => makeDefault(call, recordFrom(myAddresses, call)),
  'DELETE /api/v1/ec/address/{id}': removeAddress,
})
