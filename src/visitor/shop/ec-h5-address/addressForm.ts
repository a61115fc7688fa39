/*
 * Turns a stored address, or none at all, into form values, and finds the first problem in such
 * values. Missing text becomes an empty string, which the check then reports as missing.
 */
import { MOBILE_PATTERN } from '@/core/records/common'
import type { AddressWrite, DeliveryAddress } from '@/core/records/ec/visitors'
import type { Problems } from '@/visitor/ui'

export function addressFormOf(address?: DeliveryAddress): AddressWrite {
  return {
    receiverName: address?.receiverName ?? '',
    receiverPhone: address?.receiverPhone ?? '',
    province: address?.province ?? '',
    city: address?.city ?? '',
    district: address?.district ?? '',
    detailAddress: address?.detailAddress ?? '',
    isDefault: address?.isDefault === 1 ? 1 : 0,
  }
}

/** The first problem of an address. District and street may be empty. */
export function addressProblems({
  receiverName,
  receiverPhone,
  province,
  city,
}: AddressWrite): Problems | undefined {
  if (!receiverName) return { receiverName: '请填写收货人与手机号' }
  if (!receiverPhone) return { receiverPhone: '请填写收货人与手机号' }
  // Reached only with a number present, so an empty one gets the message about missing input and
  // not the one about its format.
  if (!MOBILE_PATTERN.test(receiverPhone)) return { receiverPhone: '手机号格式不正确' }
  // Either missing part is reported under the one key region.
  if (!province || !city) return { region: '请选择所在的省 / 市' }
}
