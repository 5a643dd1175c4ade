// A server may number its records beyond what a JavaScript number holds. Such a number is read as the
// text of its digits, and is a number again where a request returns it as an id.

const MAY_HOLD_LONG_NUMBER = /[:,[]\s*-?\d{16}/
const TEXT_OR_NUMBER = /"[^"\\]*(?:\\.[^"\\]*)*"|-?\d[\d.eE+-]*/g
const ID_FIELD = /"(?:\w+_id|id|subid|data_set)":(?:"-?\d+"|\[[-\d",[\]]*\])/g

const cameAsNumbers = new Set<string>()

function quotedIfLong(token: string) {
  if (!/^-?\d+$/.test(token) || Number.isSafeInteger(Number(token))) return token
  cameAsNumbers.add(token)
  return `"${token}"`
}

/** `JSON.parse` that rounds no whole number. */
export function readJson(text: string) {
  return JSON.parse(MAY_HOLD_LONG_NUMBER.test(text) ? text.replace(TEXT_OR_NUMBER, quotedIfLong) : text)
}

export function writeJson(value: unknown) {
  const asItCame = (quoted: string, digits: string) => (cameAsNumbers.has(digits) ? digits : quoted)
  return JSON.stringify(value).replace(ID_FIELD, (field) => field.replace(/"(-?\d+)"/g, asItCame))
}
