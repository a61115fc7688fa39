import { reportApi } from '@/core/api/reports'
import type { ReportPeriod } from '@/core/records/reports'
import type { SplitReply } from './csvReply'

/**
 * Fetches a report as a file. A year of tickets is a text of 12 MB, and reading it would hold up the page
 * for seconds: a worker does it.
 */
export async function fetchReportFile(
  query: ReportPeriod & { type: string; columns: string },
  signal: AbortSignal,
) {
  let file: Blob | undefined
  const reply = await reportApi.exportCsv(query, {
    signal,
    fetch: async (path, init) => {
      const answer = await fetch(path, init)
      const split = await splitInWorker(await answer.blob(), init?.signal)
      file = split.file
      return new Response(split.rest, { status: answer.status })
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
