/** In pixels: about twice the size at which the service stores photos. */
const MAX_SIDE = 1920

/**
 * Reduces a photo before its upload, and removes the position that a camera has stored in it. GIFs, which may be
 * animated, and unreadable files are returned unchanged.
 */
export async function smallerPhoto(file: File): Promise<File> {
  if (file.type === 'image/gif') return file
  const url = URL.createObjectURL(file)
  try {
    const photo = new Image()
    photo.src = url
    await photo.decode()
    const scale = Math.min(1, MAX_SIDE / Math.max(photo.naturalWidth, photo.naturalHeight))
    const canvas = document.createElement('canvas')
    canvas.width = Math.round(photo.naturalWidth * scale)
    canvas.height = Math.round(photo.naturalHeight * scale)
    const context = canvas.getContext('2d')!
    context.fillStyle = '#fff' // The background of transparent parts.
    context.fillRect(0, 0, canvas.width, canvas.height)
    context.drawImage(photo, 0, 0, canvas.width, canvas.height)
    const smaller = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', 0.85))
    // A PNG is usually a screenshot: the original can be smaller, and contains no position.
    if (!smaller || (file.type === 'image/png' && smaller.size >= file.size)) return file
    return new File([smaller], file.name.replace(/\.\w+$/, '') + '.jpg', { type: smaller.type })
  } catch {
    return file
  } finally {
    URL.revokeObjectURL(url)
  }
}
