import { randomUUID } from 'node:crypto'
import { guests, type Area } from './access'
import { fileCall, FileReply, type Call } from './call'
import { refuse } from './refusal'
import { platformWide, perScope } from './world'

interface StoredFile {
  bytes: Uint8Array
  type: string
  name: string
}

const starts =
  (...bytes: number[]) =>
  (content: Uint8Array) =>
    bytes.every((byte, index) => content[index] === byte)
const text = (offset: number, word: string) => (content: Uint8Array) =>
  [...word].every((letter, index) => content[offset + index] === letter.charCodeAt(0))

const PICTURES: Array<[string, (content: Uint8Array) => boolean]> = [
  ['image/png', starts(0x89, 0x50, 0x4e, 0x47)],
  ['image/jpeg', starts(0xff, 0xd8, 0xff)],
  ['image/gif', text(0, 'GIF8')],
  ['image/webp', text(8, 'WEBP')],
]
const SOUNDS: typeof PICTURES = [
  ['audio/webm', starts(0x1a, 0x45, 0xdf, 0xa3)],
  ['audio/ogg', text(0, 'OggS')],
  ['audio/mpeg', text(0, 'ID3')],
  ['audio/wav', text(8, 'WAVE')],
  ['audio/mp4', text(4, 'ftyp')],
]
const VIDEOS: typeof PICTURES = [
  ['video/webm', starts(0x1a, 0x45, 0xdf, 0xa3)],
  ['video/ogg', text(0, 'OggS')],
  ['video/mp4', text(4, 'ftyp')],
]
const DOCUMENTS: typeof PICTURES = [
  ['application/pdf', text(0, '%PDF')],
  ['application/zip', starts(0x50, 0x4b, 0x03, 0x04)],
  ['application/msword', starts(0xd0, 0xcf, 0x11, 0xe0)],
]

/** The content as text; undefined when it isn't valid UTF-8 text. */
function textOf(content: Uint8Array): string | undefined {
  try {
    const decoded = new TextDecoder('utf-8', { fatal: true }).decode(content)
    return decoded.includes('\0') ? undefined : decoded
  } catch {
    return undefined
  }
}

// Served as plain text, so that a browser never runs an uploaded script. Any encoding is accepted, because
// office programs still save GBK.
const TEXTS: typeof PICTURES = [
  ['text/plain; charset=utf-8', (content) => content.length > 0 && !content.includes(0)],
]
const KINDS = { picture: PICTURES, sound: SOUNDS, video: VIDEOS, document: DOCUMENTS, text: TEXTS }

const files = platformWide(perScope(() => new Map<string, StoredFile>()))

interface Upload {
  field?: string
  /** The largest size, in MB. */
  maxMb?: number
  /** Served as a download, which a browser saves instead of showing it. */
  asDownload?: boolean
}

/** Stores an uploaded file under a random name. Its type follows from its content, not from its name. */
export async function saveFile(
  call: Call,
  kinds: Array<keyof typeof KINDS>,
  { field = 'file', maxMb = 20, asDownload }: Upload = {},
): Promise<{ url: string; name: string; size: number }> {
  const file = call.form.get(field)
  if (!file || typeof file === 'string') return refuse('请选择要上传的文件')
  if (file.size > maxMb * 1024 * 1024) return refuse(`文件不能超过 ${maxMb} MB`)
  const bytes = new Uint8Array(await file.arrayBuffer())
  const kind = kinds.flatMap((name) => KINDS[name]).find(([, fits]) => fits(bytes))
  if (!kind) return refuse('不支持的文件格式')
  const id = randomUUID()
  const type = asDownload ? 'application/octet-stream' : kind[0]
  files(call).set(id, { bytes, type, name: file.name })
  return { url: `/api/v1/files/${id}`, name: file.name, size: bytes.length }
}

/** Deletes a file that no record uses any more, by its address. */
export function deleteFile(call: Call, url: string): void {
  files(call).delete(url.split('/').at(-1)!)
}

/** Gives a file a new address. The old one stops working, also for users who have seen it. */
export function moveFile(call: Call, url: string): string {
  const id = randomUUID()
  const file = files(call).get(url.split('/').at(-1)!)
  if (!file) return url
  files(call).set(id, file)
  deleteFile(call, url)
  return `/api/v1/files/${id}`
}

/** The content of a stored text file; undefined for other files, and for texts that aren't UTF-8. */
export function textIn(call: Call, url: string): string | undefined {
  const file = files(call).get(url.split('/').at(-1)!)
  return file?.type.startsWith('text/') ? textOf(file.bytes) : undefined
}

export const fileArea: Area = {
  'GET /api/v1/files/{id}': guests(
    fileCall((call) => {
      const file = files(call).get(call.params.id!)
      return file ? new FileReply(file.bytes, file.type) : refuse('文件不存在')
    }),
  ),
}
