import { openChannel, type Channel } from './channel'

const RECONNECT_AFTER = 3000

/** A secure page may load nothing over plain http, and no page gets in with the password in an address. */
const needsBridge = (url: string) =>
  globalThis.location?.protocol === 'https:' ? /^\s*http:/i.test(url) : /^\s*http:[/\\]*[^/\\?#]*@/i.test(url)

/**
 * Reports the URL from which this page can load a camera, until the returned function is called. One that
 * comes through the bridge gets a new address when the bridge was away.
 */
export function reachCamera(url: string, onAddress: (address: string) => void) {
  let channel: Channel | undefined
  let timer: ReturnType<typeof setTimeout> | undefined

  function ask() {
    channel = openChannel<{ path?: string }>('camera', {
      onMessage({ path }) {
        // What the bridge won't fetch, some browsers still play, or try over https.
        if (!path) channel?.close()
        onAddress(path ?? url)
      },
      onClose: () => (timer = setTimeout(ask, RECONNECT_AFTER)),
    })
    channel.send({ url })
  }

  if (needsBridge(url)) ask()
  else onAddress(url)

  return () => {
    clearTimeout(timer)
    channel?.close()
  }
}
