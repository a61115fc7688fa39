import { picturesIn } from '@/core/lib/picturesIn'
import type { DriveShare } from '@/core/records/ec/drive'

const MAX_PICTURES = 3

/** The first few pictures of a share. */
export const firstPicturesOf = ({ imagesJson }: Pick<DriveShare, 'imagesJson'>): string[] =>
  picturesIn(imagesJson).slice(0, MAX_PICTURES)
