import { picturesIn } from '@/core/lib/picturesIn'
import type { DriveShare } from '@/core/records/ec/drive'

const SHOWN = 3

/** The first few pictures of a share. */
export const picturesOf = ({ imagesJson }: Pick<DriveShare, 'imagesJson'>): string[] =>
  picturesIn(imagesJson).slice(0, SHOWN)
