import { VISITOR_FACILITY_TYPES } from '@/core/records/ec/facilities'
import type { IconName } from '@/visitor/ui'

type Code = keyof typeof VISITOR_FACILITY_TYPES

const SIGNS: Record<Code, { icon: IconName; colour: string }> = {
  TOILET: { icon: 'ToiletPaper', colour: 'var(--ec-primary)' },
  PARKING: { icon: 'Van', colour: '#2563eb' },
  CLINIC: { icon: 'FirstAidKit', colour: '#ea580c' },
  NURSING: { icon: 'Sugar', colour: '#c026d3' },
  CHARGE: { icon: 'Lightning', colour: '#16a34a' },
  REST: { icon: 'Coffee', colour: '#d97706' },
  INFO: { icon: 'Service', colour: '#64748b' },
}

/** How a kind of facility is marked; the service knows some that visitors can't choose. */
export const signOf = (type: string) =>
  new Map(Object.entries(SIGNS)).get(type) ?? { icon: 'Coffee' as const, colour: '#64748b' }

/** What can be chosen above the list. */
export const KINDS: Array<{ code: Code | undefined; label: string; icon: IconName }> = [
  { code: undefined, label: '全部', icon: 'Grid' },
  ...(Object.keys(SIGNS) as Code[]).map((code) => ({
    code,
    label: VISITOR_FACILITY_TYPES[code],
    icon: SIGNS[code].icon,
  })),
]
