import { settings } from '@/settings'
import { aesCodec } from '@/utils/aesCodec'
import { asRecord, isScalar, parseJson } from '@/utils/values'

type JoinCode = { page: string; home: string | number } | 'empty' | 'invalid'

function decipher(scanned: string) {
  try {
    return parseJson(aesCodec.aes_decrypt(scanned))
  } catch {
    return undefined
  }
}

/** What a scanned text asks for. A code that names any other operation than a join is invalid. */
export function readJoinCode(scanned: string): JoinCode {
  const plain = decipher(scanned)
  if (plain === undefined || plain === null) return 'invalid'
  if (Object.keys(plain).length === 0) return 'empty'

  const { page, data } = asRecord(plain)
  const { home } = asRecord(data)
  const isJoin = typeof page === 'string' && settings.joinPaths.includes(page)
  return isJoin && isScalar(home) && home !== '' ? { page, home } : 'invalid'
}
