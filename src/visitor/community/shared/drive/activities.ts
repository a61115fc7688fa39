import type { DriveActivity, DriveActivityStatus } from '@/core/records/ec/drive'

const CANCELLED: DriveActivityStatus = 4

/** Up to this number, the free places are highlighted. */
const FEW_PLACES = 5

export const hasFewPlaces = ({ remain }: DriveActivity): boolean => remain <= FEW_PLACES

/** Undefined if visitors can sign up. */
export function reasonNotToSignUp({
  signupOpen,
  remain,
  status,
}: DriveActivity): 'full' | 'cancelled' | 'closed' | undefined {
  if (signupOpen) return remain > 0 ? undefined : 'full'
  return status === CANCELLED ? 'cancelled' : 'closed'
}
