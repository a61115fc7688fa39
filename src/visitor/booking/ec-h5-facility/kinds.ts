/*
 * Gives each facility type its icon and colour, and builds the filters from the same table, with
 * labels from `VISITOR_FACILITY_TYPES`. A type that isn't in the table gets a neutral appearance
 * and no filter.
 */
import { VISITOR_FACILITY_TYPES } from '@/core/records/ec/facilities'
import type { IconName } from '@/visitor/ui'

type Code = keyof typeof VISITOR_FACILITY_TYPES

/**
 * The key type demands an entry for each code of `VISITOR_FACILITY_TYPES`. The order of the
 * entries is also that of the filters, which follow 全部.
 */
const APPEARANCES: Record<Code, { icon: IconName; colour: string }> = {
  TOILET: { icon: 'ToiletPaper', colour: 'var(--ec-primary)' },
  PARKING: { icon: 'Van', colour: '#2563eb' },
  CLINIC: { icon: 'FirstAidKit', colour: '#ea580c' },
  NURSING: { icon: 'Sugar', colour: '#c026d3' },
  CHARGE: { icon: 'Lightning', colour: '#16a34a' },
  REST: { icon: 'Coffee', colour: '#d97706' },
  INFO: { icon: 'Service', colour: '#64748b' },
}

/** Icon and colour of a facility. The list also has kinds that visitors can't filter by. */
export const appearanceOf = (type: string) =>
  new Map(Object.entries(APPEARANCES)).get(type) ?? { icon: 'Coffee' as const, colour: '#64748b' }

/** The filters above the list. */
export const KINDS: Array<{ code: Code | undefined; label: string; icon: IconName }> = [
  { code: undefined, label: '全部', icon: 'Grid' },
  ...(Object.keys(APPEARANCES) as Code[]).map((code) => ({
    code,
    label: VISITOR_FACILITY_TYPES[code],
    icon: APPEARANCES[code].icon,
  })),
]
