/**
 * Sends a request through `XMLHttpRequest` and wraps the result in a `Response`, so that a
 * transport call can take it as its `fetch` option.
 */
export type UploadProgress = (progress: ProgressEvent) => void

/** Replaces `fetch`, which can't report the progress of an upload. */
export const fetchWithProgress =
  (onProgress: UploadProgress): typeof fetch =>
  async (path, { method = 'GET', headers, body, signal } = {}) => {
    const request = new XMLHttpRequest()
    request.open(method, String(path))
    new Headers(headers).forEach((value, name) => request.setRequestHeader(name, value))
    request.upload.onprogress = onProgress
    signal?.addEventListener('abort', () => request.abort())
    await new Promise((resolve, reject) => {
      request.onload = resolve
      request.onerror = request.onabort = reject
      request.send(body as XMLHttpRequestBodyInit)
    })
    // `Response` refuses even an empty text as the body of a 204, but accepts null.
    return new Response(request.responseText || null, { status: request.status })
  }
