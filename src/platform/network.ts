import { readonly, ref, watch } from 'vue'

const connected = ref(true)

if (typeof window !== 'undefined') {
  connected.value = navigator.onLine
  window.addEventListener('online', () => (connected.value = true))
  window.addEventListener('offline', () => (connected.value = false))
}

/** Whether the device has a network at all; a server may be out of reach all the same. */
export const isConnected = readonly(connected)

/** Reports every change until the returned function is called. */
export function onNetworkChange(handler: (isConnected: boolean) => void): () => void {
  return watch(connected, (now) => handler(now), { flush: 'sync' })
}
