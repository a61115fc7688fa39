import { safeLink } from './link'
import { listIn } from './listIn'

/** The pictures of a record that has them as a list or as its JSON text. */
export const picturesIn = (images: unknown[] | string | null | undefined): string[] =>
  listIn(images).flatMap((address) => (typeof address === 'string' && safeLink(address)) || [])
