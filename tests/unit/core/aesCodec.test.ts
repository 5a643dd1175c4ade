/*
 * Compares aesCodec with Node's own AES in both directions, and checks that unusable codes throw.
 */
import { createCipheriv } from 'node:crypto'
import { expect, test } from 'vitest'
import { settings } from '@/settings'
import { aesCodec } from '@/utils/aesCodec'

/**
 * The two directions use different keys. The defaults suit aes_decrypt; a comparison with
 * aes_encrypt must pass its key and IV.
 */
function sealed(
  plain: string | Buffer,
  key = settings.aesDecryptKey,
  iv: string | Buffer = Buffer.alloc(16),
) {
  const cipher = createCipheriv('aes-128-cbc', key, iv)
  return Buffer.concat([cipher.update(Buffer.from(plain)), cipher.final()]).toString('base64')
}

test.each(['', 'exactly 16 bytes', '{"page":"/userhome/join","data":{"home":"我的家"}}'])(
  'both directions agree with another implementation on %j',
  (plain) => {
    expect(aesCodec.aes_encrypt(plain)).toBe(sealed(plain, settings.aesEncryptKey, settings.aesEncryptIv))
    // The replacement puts a line break after every ten characters, which decoding must ignore.
    expect(aesCodec.aes_decrypt(sealed(plain).replace(/.{10}/g, '$&\r\n'))).toBe(plain)
  },
)

// "AAAA" is valid Base64 but holds three bytes, less than a block of 16.
test.each([
  ['no Base64', 'https://example.com/?a'],
  ['a part of a block', 'AAAA'],
  ['made with the other key', aesCodec.aes_encrypt('a text')],
  ['no UTF-8 inside', sealed(Buffer.from([0xff, 0xfe]))],
])('a code that is %s is refused', (_name, code) => {
  expect(() => aesCodec.aes_decrypt(code)).toThrow()
})
