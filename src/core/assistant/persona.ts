import { entriesIn } from '@/core/lib/typed'
import type { AiPersona, AvatarType } from '@/core/records/ec/assistant'

/** What a guide can do. */
export const tagsOf = ({ tags }: Pick<AiPersona, 'tags'>): string[] => entriesIn(tags)

/** How a guide can be shown: without its picture or video it has the drawn face. */
export function faceOf({ avatarType, imageUrl, videoUrl }: Partial<AiPersona>): AvatarType {
  const type = avatarType?.toUpperCase()
  if (type === 'IMAGE' && imageUrl) return 'IMAGE'
  return type === 'VIDEO' && videoUrl ? 'VIDEO' : 'SVG'
}
