/** The first supported type is used, or else the browser's default. */
const TYPES = [
  'audio/webm;codecs=opus',
  'audio/webm',
  'audio/mp4;codecs=mp4a.40.2',
  'audio/mp4',
  'audio/ogg;codecs=opus',
]
const UNSUPPORTED = '当前浏览器不支持录音，请用文字留言'

export interface Recording {
  /** Stops, and returns the recording. */
  finish: () => Promise<File>
  /** Stops without a result. */
  discard: () => void
}

const fail = (sentence: string): never => {
  throw new Error(sentence)
}

function recorderOn(stream: MediaStream): MediaRecorder {
  const mimeType = TYPES.find((type) => MediaRecorder.isTypeSupported(type))
  const recorder = new MediaRecorder(stream, { mimeType })
  recorder.start()
  return recorder
}

function fileOf(chunks: Blob[], type: string): File {
  const ending = ['webm', 'mp4', 'ogg'].find((name) => type.includes(name)) ?? 'webm'
  return new File(chunks, `voice_${Date.now()}.${ending}`, { type })
}

/**
 * Records from the microphone, and releases it in every case. The message of a thrown error is written for
 * the user.
 */
export async function startRecording(onFailure: () => void): Promise<Recording> {
  // Pages without https have no access to the microphone.
  if (!navigator.mediaDevices?.getUserMedia || !('MediaRecorder' in window)) return fail(UNSUPPORTED)
  const stream = await navigator.mediaDevices
    .getUserMedia({ audio: true })
    .catch(() => fail('没有麦克风权限，可在浏览器设置里开启'))
  const release = () => stream.getTracks().forEach((track) => track.stop())

  let recorder: MediaRecorder
  try {
    recorder = recorderOn(stream)
  } catch {
    release()
    return fail(UNSUPPORTED)
  }
  const chunks: Blob[] = []
  recorder.ondataavailable = ({ data }) => data.size && chunks.push(data)
  recorder.onerror = () => {
    release()
    onFailure()
  }

  const stop = () =>
    new Promise<unknown>((resolve) => {
      recorder.onstop = resolve
      // A recorder that has lost its microphone is inactive already, and never calls `onstop`.
      if (recorder.state === 'inactive') resolve(undefined)
      else recorder.stop()
    }).finally(release)

  return {
    discard() {
      void stop()
    },
    async finish() {
      await stop()
      return fileOf(chunks, recorder.mimeType || 'audio/webm')
    },
  }
}
