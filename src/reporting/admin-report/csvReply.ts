import { csvFile } from '@/core/lib/download'

export interface SplitReply {
  /** The reply without its file. */
  rest: string
  /** Missing if the reply has no file, or an empty one. */
  file?: Blob
}

/** Separates the CSV file from the JSON reply that contains it. */
export function splitReply(text: string): SplitReply {
  try {
    const reply = JSON.parse(text)
    const { csv, ...data } = reply.data
    // `trim` also removes the byte order mark, so a file with nothing else counts as empty.
    return { rest: JSON.stringify({ ...reply, data }), ...(csv?.trim() && { file: csvFile(csv) }) }
  } catch {
    return { rest: text }
  }
}
