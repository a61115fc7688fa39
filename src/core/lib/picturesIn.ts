import { safeLink } from './link'
import { listIn } from './listIn'

/** The picture addresses of a field that holds a list, or a list as JSON text. Unsafe ones are left out. */
export const picturesIn = (images: unknown[] | string | null | undefined): string[] =>
  listIn(images).flatMap((address) => (typeof address === 'string' && safeLink(address)) || [])
