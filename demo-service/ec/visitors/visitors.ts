import { MOBILE_PATTERN } from '../../../src/core/records/common'
import type {
  AddressWrite,
  DeliveryAddress,
  FootprintItem,
  FootprintRecord,
} from '../../../src/core/records/ec/visitors'
import type { Area, Call } from '../../core/call'
import { refuse } from '../../core/refusal'
import { records } from '../../core/world'

interface Footprint extends FootprintItem {
  userId: number
}

interface OwnAddress extends AddressWrite {
  addressId: number
  userId: number
}

const addresses = records<OwnAddress>(
  'addressId',
  () => [
    {
      userId: 9,
      receiverName: '叶初晴',
      receiverPhone: '13900010009',
      province: '浙江',
      city: '宁波市',
      district: '鄞州区',
      detailAddress: '东胜街道百丈东路 28 弄 6 号 402 室',
      isDefault: 1,
    },
    {
      userId: 9,
      receiverName: '叶建国',
      receiverPhone: '13700010236',
      province: '浙江',
      city: '台州市',
      district: '临海市',
      detailAddress: '古城街道崇和路 115 号',
      isDefault: 0,
    },
  ],
  '地址不存在或已删除',
)

const myAddresses = ({ scope, user }: Call) => addresses(scope).where((one) => one.userId === user.userId)

/** The caller's own address; another visitor's counts as missing. */
function ownAddress(call: Call): OwnAddress {
  const address = addresses(call.scope).get(call.params.id)
  return address.userId === call.user.userId ? address : refuse('地址不存在或已删除')
}

function makeDefault(call: Call, chosen: OwnAddress): void {
  for (const address of myAddresses(call)) address.isDefault = address === chosen ? 1 : 0
}

function writtenAddress({ body }: Call): AddressWrite {
  const { receiverName, receiverPhone, province, city, district, detailAddress, isDefault } =
    body<AddressWrite>()
  if (!receiverName || !province || !city) refuse('请填写完整的收货信息')
  if (!MOBILE_PATTERN.test(receiverPhone)) refuse('手机号格式不正确')
  return { receiverName, receiverPhone, province, city, district, detailAddress, isDefault }
}

const footprints = records<Footprint>('footprintId', () => [])

const mine = ({ scope, user, query }: Call): Footprint[] =>
  footprints(scope).where(
    (one) => one.userId === user.userId && (!query.targetType || one.targetType === query.targetType),
  )

export const visitorArea: Area = {
  'GET /api/v1/ec/address': (call): DeliveryAddress[] =>
    myAddresses(call).map((address) => ({
      ...address,
      fullAddress: [address.province, address.city, address.district, address.detailAddress].join(''),
    })),
  'POST /api/v1/ec/address': (call) => {
    const address = addresses(call.scope).add({ ...writtenAddress(call), userId: call.user.userId })
    if (address.isDefault) makeDefault(call, address)
  },
  'PUT /api/v1/ec/address/{id}': (call) => {
    const address = Object.assign(ownAddress(call), writtenAddress(call))
    if (address.isDefault) makeDefault(call, address)
  },
  'PUT /api/v1/ec/address/{id}/default': (call) => makeDefault(call, ownAddress(call)),
  'DELETE /api/v1/ec/address/{id}': (call) => addresses(call.scope).remove(ownAddress(call).addressId),

  /** One footprint for each thing; looking again makes it the newest. */
  'POST /api/v1/ec/footprint': (call) => {
    const { scope, user, body } = call
    const { targetType, targetId, title, coverImage } = body<FootprintRecord>()
    for (const one of mine(call)) {
      if (one.targetType === targetType && String(one.targetId) === String(targetId)) {
        footprints(scope).remove(one.footprintId)
      }
    }
    footprints(scope).add({
      userId: user.userId,
      targetType,
      targetId,
      title,
      coverImage,
      browseTime: scope.time(),
    })
  },

  'GET /api/v1/ec/footprint/list': (call) => mine(call).reverse(),

  'DELETE /api/v1/ec/footprint': (call) => {
    for (const { footprintId } of mine(call)) footprints(call.scope).remove(footprintId)
  },
}
