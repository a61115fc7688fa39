import { splitList } from '@/core/lib/typed'
import type { AiPersona, AvatarType } from '@/core/records/ec/assistant'

/** The tags of an AI guide, which name its skills. */
export const tagsOf = ({ tags }: Pick<AiPersona, 'tags'>): string[] => splitList(tags)

/** How to show an AI guide. If its picture or video is missing, it gets the drawn face, "SVG". */
export function faceOf({ avatarType, imageUrl, videoUrl }: Partial<AiPersona>): AvatarType {
  const type = avatarType?.toUpperCase()
  if (type === 'IMAGE' && imageUrl) return 'IMAGE'
  return type === 'VIDEO' && videoUrl ? 'VIDEO' : 'SVG'
}
