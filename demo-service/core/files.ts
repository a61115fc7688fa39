import { randomUUID } from 'node:crypto'
import { guests, type Area } from './access'
import { fileCall, FileReply, type Call } from './call'
import { refuse } from './refusal'
import { platformWide, remembered } from './world'

interface KeptFile {
  bytes: Uint8Array
  type: string
  name: string
}

const starts =
  (...bytes: number[]) =>
  (content: Uint8Array) =>
    bytes.every((byte, i) => content[i] === byte)
const text = (offset: number, word: string) => (content: Uint8Array) =>
  [...word].every((letter, i) => content[offset + i] === letter.charCodeAt(0))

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

/** The text that the bytes are, unless they are something else. */
function textOf(content: Uint8Array): string | undefined {
  try {
    const words = new TextDecoder('utf-8', { fatal: true }).decode(content)
    return words.includes('\0') ? undefined : words
  } catch {
    return undefined
  }
}

// Never as a page: a browser must not run what somebody wrote into it. Office programs still write old code pages.
const TEXTS: typeof PICTURES = [
  ['text/plain; charset=utf-8', (content) => content.length > 0 && !content.includes(0)],
]
const KINDS = { picture: PICTURES, sound: SOUNDS, video: VIDEOS, document: DOCUMENTS, text: TEXTS }

const files = platformWide(remembered(() => new Map<string, KeptFile>()))

interface Upload {
  field?: string
  /** How large it may be, in MB. */
  most?: number
  /** A browser saves it and never shows it as a page. */
  asDownload?: boolean
}

/** Keeps an uploaded file under a name of the service's own; its content decides what it is. */
export async function keepFile(
  call: Call,
  kinds: Array<keyof typeof KINDS>,
  { field = 'file', most = 20, asDownload }: Upload = {},
): Promise<{ url: string; name: string; size: number }> {
  const file = call.form.get(field)
  if (!file || typeof file === 'string') return refuse('请选择要上传的文件')
  if (file.size > most * 1024 * 1024) return refuse(`文件不能超过 ${most} MB`)
  const bytes = new Uint8Array(await file.arrayBuffer())
  const kind = kinds.flatMap((name) => KINDS[name]).find(([, fits]) => fits(bytes))
  if (!kind) return refuse('不支持的文件格式')
  const id = randomUUID()
  const type = asDownload ? 'application/octet-stream' : kind[0]
  files(call).set(id, { bytes, type, name: file.name })
  return { url: `/api/v1/files/${id}`, name: file.name, size: bytes.length }
}

/** For a file that nothing shows any more, by the address under which it was kept. */
export const dropFile = (call: Call, url: string): void => void files(call).delete(url.split('/').at(-1)!)

/** Keeps a file under another address from now on: who knows the old one finds nothing there. */
export function moveFile(call: Call, url: string): string {
  const [id, file] = [randomUUID(), files(call).get(url.split('/').at(-1)!)]
  if (!file) return url
  files(call).set(id, file)
  dropFile(call, url)
  return `/api/v1/files/${id}`
}

/** What is written in a kept file, if it is a text. */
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
