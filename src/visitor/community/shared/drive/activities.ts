import type { DriveActivity } from '@/core/records/ec/drive'

/** From here on an activity says in colour how few places it has left. */
const FEW_PLACES = 5

export const hasFewPlaces = ({ remain }: DriveActivity): boolean => remain <= FEW_PLACES

/** What keeps visitors from signing up. */
export function obstacleTo({
  signupOpen,
  remain,
  status,
}: DriveActivity): 'full' | 'cancelled' | 'closed' | undefined {
  if (signupOpen) return remain > 0 ? undefined : 'full'
  return status === 4 ? 'cancelled' : 'closed'
}
