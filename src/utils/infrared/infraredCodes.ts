/** Lower-case hexadecimal, filled with zeros up to `width` and never cut. */
export const decimalToHexadecimal = (value: number, width: number) => value.toString(16).padStart(width, '0')

/** The number that a text spells in hexadecimal, or nothing when it spells none. */
export function readHexadecimal(text: string) {
  return /^[0-9a-f]+$/i.test(text) ? parseInt(text, 16) : undefined
}

/** Decimal text, filled with zeros up to `width` and never cut. Text that is no number stays as it is. */
export function hexadecimalToDecimal(text: string, width: number) {
  return readHexadecimal(text)?.toString().padStart(width, '0') ?? text
}

/** Every code from the lower end to the upper one, as wide as the lower end is written. */
export function parseIntervalOfData(oneEnd: string, otherEnd: string) {
  const [low, high] = Number(oneEnd) <= Number(otherEnd) ? [oneEnd, otherEnd] : [otherEnd, oneEnd]
  return Array.from({ length: Number(high) - Number(low) + 1 }, (_, step) =>
    String(Number(low) + step).padStart(low.length, '0'),
  )
}

/** The codes that a brand's code text names ("0110-0123,0126"), in written order. */
export function infraredCodeListGet(codeText: string) {
  return codeText.split(',').flatMap((piece) => {
    const [first, last] = piece.split('-')
    if (!first) return []
    return last ? parseIntervalOfData(first, last) : [first]
  })
}

/** A library code as the controller wants it in `brand_num`. */
export const brandNumOf = (code: string) => decimalToHexadecimal(Number(code), 4)
