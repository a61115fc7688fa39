import { reportApi } from '@/core/api/reports'
import type { ReportPeriod } from '@/core/records/reports'
import type { SplitReply } from './csvReply'

/** Loads a report as a file. A year of tickets is 12 MB of text, which a worker parses: the page would freeze. */
export async function fetchReportFile(
  query: ReportPeriod & { type: string; columns: string },
  signal: AbortSignal,
) {
  let file: Blob | undefined
  const reply = await reportApi.exportCsv(query, {
    signal,
    fetch: async (path, init) => {
      const response = await fetch(path, init)
      const split = await splitInWorker(await response.blob(), init?.signal)
      file = split.file
      // The usual checks for errors then get the reply without the file.
      return new Response(split.rest, { status: response.status })
    },
  })
  return { ...reply, file }
}

const splitInWorker = (reply: Blob, signal?: AbortSignal | null) =>
  new Promise<SplitReply>((resolve, reject) => {
    const worker = new Worker(new URL('./csvReply.worker.ts', import.meta.url), { type: 'module' })
    const end = () => worker.terminate()
    worker.onmessage = ({ data }: MessageEvent<SplitReply>) => {
      end()
      resolve(data)
    }
    const fail = () => {
      end()
      reject(new Error('The reply was not read.'))
    }
    worker.onerror = fail
    signal?.addEventListener('abort', fail)
    worker.postMessage(reply)
  })
