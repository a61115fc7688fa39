/** Sizes that the service creates from an uploaded picture. */
export const IMAGE_VARIANTS = { THUMB: '缩略', CARD: '列表卡', COVER: '封面', DETAIL: '详情长边' } as const
export type ImageVariant = keyof typeof IMAGE_VARIANTS

export interface ImageUploadResult {
  variants?: Partial<
    Record<ImageVariant, { url: string; width?: number; height?: number; sizeText?: string }>
  >
  original?: { url: string }
  fileName?: string
  /** False if no sizes were created; `reason` tells why. */
  processed?: boolean
  reason?: string
}

/** The address of the first of these sizes that exists, or else of the original. */
export const pictureUrl = (
  { variants, original }: ImageUploadResult,
  sizes: readonly ImageVariant[] = ['CARD', 'COVER'],
): string | undefined => sizes.map((size) => variants?.[size]?.url).find(Boolean) ?? original?.url
