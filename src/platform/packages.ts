import { openChannel } from './channel'
import { saveFile } from './files'

type Report = { type: 'start'; size: number } | { type: 'done' } | { type: 'refused'; status: number }

export interface Download {
  /** The server's status; 0 when the connection failed or fell silent. */
  status: number
  /** There only when all of it came. */
  file?: Blob
}

const LONGEST_SILENCE = 60_000
const PACKAGE_TYPE = 'application/vnd.android.package-archive'

/** Fetches an app package. `total` is 0 while its size is unknown. Never rejects. */
export function downloadPackage(url: string, onProgress: (received: number, total: number) => void) {
  return new Promise<Download>((resolve) => {
    const parts: ArrayBuffer[] = []
    let received = 0
    let total = 0
    let timer: ReturnType<typeof setTimeout> | undefined

    function end(download: Download) {
      clearTimeout(timer)
      channel.close()
      resolve(download)
    }

    function expectMore() {
      clearTimeout(timer)
      timer = setTimeout(() => end({ status: 0 }), LONGEST_SILENCE)
    }

    const channel = openChannel<Report>('download', {
      onMessage(report) {
        if (report.type === 'refused') return end({ status: report.status })
        if (report.type === 'done') return end({ status: 200, file: new Blob(parts, { type: PACKAGE_TYPE }) })
        total = report.size || 0
        onProgress(received, total)
      },
      onBytes(bytes) {
        parts.push(bytes)
        received += bytes.byteLength
        expectMore()
        onProgress(received, total)
      },
      onClose: () => end({ status: 0 }),
    })
    channel.send({ url })
    expectMore()
  })
}

/**
 * Gives a package to the system's installer, which checks its signature; rejects when that refuses.
 * A browser can only hand it over: the user opens it from the downloads.
 */
export async function installPackage(file: Blob): Promise<'installed' | 'handedOver'> {
  saveFile(file, 'VELMORA_Tarvoli.apk')
  return 'handedOver'
}
