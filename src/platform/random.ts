/** Bytes that are random enough for keys. */
export const randomBytes = (count: number) => crypto.getRandomValues(new Uint8Array(count))

/** 32 hexadecimal digits. */
export const randomId = () =>
  Array.from(randomBytes(16), (byte) => byte.toString(16).padStart(2, '0')).join('')
