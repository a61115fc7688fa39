/*
 * Draws a QR code as a greyscale PNG without an image library: modules are scaled to whole pixels,
 * compressed with zlib and wrapped in PNG chunks.
 */
import { crc32, deflateSync } from 'node:zlib'
import qrcode from 'qrcode-generator'

/** The white border that scanners need, in modules. */
const QUIET_ZONE = 4

/** A PNG of a QR code, at least the given number of pixels wide. */
export function qrPicture(content: string, size = 280): Buffer {
  // Type 0 lets the library choose the smallest code that holds the content, so the module count
  // is known only after `make`.
  const code = qrcode(0, 'M')
  code.addData(content)
  code.make()
  const modules = code.getModuleCount()
  // Rounded up to whole pixels: 25 modules give ceil(280 / 33) = 9, so the picture is 297 wide.
  const scale = Math.max(1, Math.ceil(size / (modules + 2 * QUIET_ZONE)))
  const width = (modules + 2 * QUIET_ZONE) * scale

  const isDark = (x: number, y: number) => {
    const column = Math.floor(x / scale) - QUIET_ZONE
    const row = Math.floor(y / scale) - QUIET_ZONE
    return column >= 0 && row >= 0 && column < modules && row < modules && code.isDark(row, column)
  }
  // Each line has one extra byte in front, the PNG filter type, left at 0 for unfiltered pixels.
  const lines = Buffer.alloc((width + 1) * width)
  for (let y = 0; y < width; y++) {
    for (let x = 0; x < width; x++) lines[y * (width + 1) + 1 + x] = isDark(x, y) ? 0 : 255
  }

  const header = Buffer.alloc(13)
  header.writeUInt32BE(width, 0)
  header.writeUInt32BE(width, 4)
  header[8] = 8 // Bit depth; the colour type stays 0: greyscale.
  return Buffer.concat([
    Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]),
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(lines)),
    chunk('IEND', Buffer.alloc(0)),
  ])
}

function chunk(type: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type), data])
  const length = Buffer.alloc(4)
  length.writeUInt32BE(data.length)
  // The checksum covers type and data, but the length counts the data alone.
  const sum = Buffer.alloc(4)
  sum.writeUInt32BE(crc32(body))
  return Buffer.concat([length, body, sum])
}
