import {
  TARGET_TYPES,
  type AddressWrite,
  type FootprintItem,
  type FootprintRecord,
} from '../../../src/core/records/ec/visitors'
import { signedIn, type Area } from '../../core/access'
import type { Call, Handler } from '../../core/call'
import { flag, key, mobile, oneOf, optional, saying, text, type Fields } from '../../core/input'
import { asAdded, listOf, named, removeFrom } from '../../core/kept'
import { own } from '../../core/own'
import { records } from '../../core/world'
import { addressView, myAddresses, type OwnAddress } from './addressBook'

interface Footprint extends FootprintItem {
  userId: number
}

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

/** The latest default address takes the place of the one before. */
const keepingOneDefault =
  (save: (call: Call) => OwnAddress): Handler =>
  (call) => {
    const saved = save(call)
    if (saved.isDefault) makeDefault(call, saved)
  }

const footprints = records<Footprint>('footprintId')
const myFootprints = own(footprints)

const footprint: Fields<FootprintRecord> = {
  targetType: oneOf(TARGET_TYPES),
  targetId: key,
  title: text(120),
  coverImage: optional(text(300), null),
}

const forget = (call: Call, only: (one: Footprint) => boolean) => {
  for (const { footprintId } of myFootprints(call).where(only)) myFootprints(call).remove(footprintId)
}

/** One footprint for each thing; looking again makes it the newest. */
function noteFootprint(call: Call): void {
  const fields = call.read(footprint)
  forget(call, (one) => one.targetType === fields.targetType && one.targetId === fields.targetId)
  myFootprints(call).add({ ...fields, browseTime: call.scope.time() })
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

  'POST /api/v1/ec/footprint': noteFootprint,
  'GET /api/v1/ec/footprint/list': listOf(myFootprints, { same: ['targetType'] }),
  'DELETE /api/v1/ec/footprint': (call) =>
    forget(call, ({ targetType }) => !call.query.targetType || targetType === call.query.targetType),
})
