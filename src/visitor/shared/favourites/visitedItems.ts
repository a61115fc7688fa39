/*
 * Maps the kind of a visited item to its tab, name, page and icon; a code outside the tables still
 * gets a name and an icon, but no page.
 */
import { fromTable } from '@/core/records/common'
import { TARGET_TYPES, type TargetType, type VisitedItem } from '@/core/records/ec/visitors'
import type { IconName } from '@/visitor/ui'

/**
 * The tabs follow the order of `TARGET_TYPES`, after one with an empty key that filters nothing.
 */
export const KIND_TABS: Array<{ key: TargetType | ''; title: string }> = [
  { key: '', title: '全部' },
  ...Object.entries(TARGET_TYPES).map(([key, title]) => ({ key: key as TargetType, title })),
]

type Kind = Pick<VisitedItem, 'targetType'>

/** The name of an item's kind. An unknown kind is shown by its code. */
export const kindOf = ({ targetType }: Kind): string => fromTable(TARGET_TYPES, targetType) ?? targetType

/**
 * The id is encoded, so that a slash in it can't split the path.
 */
export function pageOf({ targetType, targetId }: VisitedItem): string | undefined {
  if (targetType === 'PRODUCT') return `/ec/h5/product/${encodeURIComponent(targetId)}`
  return fromTable(TARGET_TYPES, targetType) && '/ec/h5/guide'
}

const ICONS: Record<TargetType, IconName> = { PRODUCT: 'Goods', POI: 'Location', ROUTE: 'Guide' }

export const iconOf = ({ targetType }: Kind): IconName => fromTable(ICONS, targetType) ?? 'MapLocation'
