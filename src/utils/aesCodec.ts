import { cbc } from '@noble/ciphers/aes.js'
import { settings } from '@/settings'

const bytesOf = (text: string) => new TextEncoder().encode(text)

/** AES-128-CBC with Base64 text. The two directions serve different peers, so their keys differ. */
export const aesCodec = {
  /** Makes the weather service's token. */
  aes_encrypt(plain: string) {
    const cipher = cbc(bytesOf(settings.aesEncryptKey), bytesOf(settings.aesEncryptIv))
    return btoa(String.fromCharCode(...cipher.encrypt(bytesOf(plain))))
  },

  /** Reads a scanned join code. Throws on a text that wasn't made with its key. */
  aes_decrypt(base64: string) {
    const sealed = Uint8Array.from(atob(base64.replace(/[\r\n]/g, '')), (letter) => letter.charCodeAt(0))
    const plain = cbc(bytesOf(settings.aesDecryptKey), new Uint8Array(16)).decrypt(sealed)
    return new TextDecoder('utf-8', { fatal: true }).decode(plain)
  },
}
