import type { AddressWrite } from '../../../src/core/records/ec/visitors'
import { signedIn, type Area } from '../../core/access'
import type { Call, Handler } from '../../core/call'
import { flag, mobile, optional, saying, text, type Fields } from '../../core/input'
import { asAdded, listOf, named, removeFrom } from '../../core/kept'
import { addressView, myAddresses, type OwnAddress } from './addressBook'

const address: Fields<AddressWrite> = {
  receiverName: saying('请填写完整的收货信息', text(40)),
  receiverPhone: saying('手机号格式不正确', mobile),
  province: saying('请填写完整的收货信息', text(20)),
  city: saying('请填写完整的收货信息', text(20)),
  district: optional(text(20), ''),
  detailAddress: optional(text(120), ''),
  isDefault: flag,
}

function makeDefault(call: Call, chosen: OwnAddress): void {
  for (const one of myAddresses(call).all()) one.isDefault = one === chosen ? 1 : 0
}

/** The latest default address takes the place of the one before; the first of all is one without being asked. */
const keepingOneDefault =
  (save: (call: Call) => OwnAddress): Handler =>
  (call) => {
    const saved = save(call)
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
  'PUT /api/v1/ec/address/{id}/default': (call) => makeDefault(call, named(myAddresses, call)),
  'DELETE /api/v1/ec/address/{id}': removeFrom(myAddresses),
})
