import { safeLink } from '@/core/lib/link'
import { listIn } from '@/core/lib/listIn'
import type { DriveShare } from '@/core/records/ec/drive'

const SHOWN = 3

/** The first few pictures of a share. */
export const picturesOf = ({ imagesJson }: Pick<DriveShare, 'imagesJson'>): string[] =>
  listIn<unknown>(imagesJson)
    .flatMap((address) => (typeof address === 'string' && safeLink(address)) || [])
    .slice(0, SHOWN)
