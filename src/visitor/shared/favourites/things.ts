/*
 * Derives tabs, name, page and icon of a favourite or footprint from its `targetType`, with a
 * fallback for kinds that the tables lack.
 */
import { fromTable } from '@/core/records/common'
import { TARGET_TYPES, type TargetType, type VisitedThing } from '@/core/records/ec/visitors'
import type { IconName } from '@/visitor/ui'

/**
 * The empty key stands for all kinds; `useVisitedThings` then loads without a filter.
 */
export const THING_TABS: Array<{ key: TargetType | ''; title: string }> = [
  { key: '', title: '全部' },
  ...Object.entries(TARGET_TYPES).map(([key, title]) => ({ key: key as TargetType, title })),
]

type Kind = Pick<VisitedThing, 'targetType'>

/** A kind that this client doesn't know yet goes by its code. */
export const kindOf = ({ targetType }: Kind): string => fromTable(TARGET_TYPES, targetType) ?? targetType

/**
 * Only products have a page of their own. Other known kinds open the guide, and an unknown kind
 * gives undefined.
 */
export function pageOf({ targetType, targetId }: VisitedThing): string | undefined {
  if (targetType === 'PRODUCT') return `/ec/h5/product/${encodeURIComponent(targetId)}`
  return fromTable(TARGET_TYPES, targetType) && '/ec/h5/guide'
}

const ICONS: Record<TargetType, IconName> = { PRODUCT: 'Goods', POI: 'Location', ROUTE: 'Guide' }

export const iconOf = ({ targetType }: Kind): IconName => fromTable(ICONS, targetType) ?? 'MapLocation'
