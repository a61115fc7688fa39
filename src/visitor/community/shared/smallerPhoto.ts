/** Twice what the service keeps of a photo, and a tenth of what a phone's camera makes. */
const LONGEST_SIDE = 1920

/**
 * A photo as small as it may be before it goes over a phone's line, and without the place that a camera writes
 * into it. One that can't be read goes as it is, and so does one that moves.
 */
export async function smallerPhoto(file: File): Promise<File> {
  if (file.type === 'image/gif') return file
  const address = URL.createObjectURL(file)
  try {
    const photo = new Image()
    photo.src = address
    await photo.decode()
    const scale = Math.min(1, LONGEST_SIDE / Math.max(photo.naturalWidth, photo.naturalHeight))
    const canvas = document.createElement('canvas')
    canvas.width = Math.round(photo.naturalWidth * scale)
    canvas.height = Math.round(photo.naturalHeight * scale)
    const pen = canvas.getContext('2d')!
    pen.fillStyle = '#fff' // Behind what is transparent.
    pen.fillRect(0, 0, canvas.width, canvas.height)
    pen.drawImage(photo, 0, 0, canvas.width, canvas.height)
    const smaller = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', 0.85))
    // A screenshot can be smaller as it came, and tells no place.
    if (!smaller || (file.type === 'image/png' && smaller.size >= file.size)) return file
    return new File([smaller], file.name.replace(/\.\w+$/, '') + '.jpg', { type: smaller.type })
  } catch {
    return file
  } finally {
    URL.revokeObjectURL(address)
  }
}
