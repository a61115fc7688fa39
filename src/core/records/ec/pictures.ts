/** The sizes that the service makes of an uploaded picture. */
export const IMAGE_VARIANTS = { THUMB: '缩略', CARD: '列表卡', COVER: '封面', DETAIL: '详情长边' } as const
export type ImageVariant = keyof typeof IMAGE_VARIANTS

export interface ImageUploadResult {
  variants?: Partial<
    Record<ImageVariant, { url: string; width?: number; height?: number; sizeText?: string }>
  >
  original?: { url: string }
  fileName?: string
  /** False when the picture was kept as it came; `reason` says why. */
  processed?: boolean
  reason?: string
}

/** The address to use: the first of these sizes that there is, else the picture as it was uploaded. */
export const pictureUrl = (
  { variants, original }: ImageUploadResult,
  sizes: readonly ImageVariant[] = ['CARD', 'COVER'],
): string | undefined => sizes.map((size) => variants?.[size]?.url).find(Boolean) ?? original?.url
