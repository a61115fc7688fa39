import { csvFile } from '@/core/lib/download'

export interface SplitReply {
  /** The reply without its file. */
  rest: string
  /** Missing when the reply brings none, or an empty one. */
  file?: Blob
}

/** Takes the file out of the reply in which it came as a text. */
export function splitReply(text: string): SplitReply {
  try {
    const reply = JSON.parse(text)
    const { csv, ...data } = reply.data
    // The mark at the start of a file counts as a blank.
    return { rest: JSON.stringify({ ...reply, data }), ...(csv?.trim() && { file: csvFile(csv) }) }
  } catch {
    return { rest: text }
  }
}
