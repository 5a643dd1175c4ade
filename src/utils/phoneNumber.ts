/**
 * A phone number as the cloud knows it. One that was copied from elsewhere may bring spaces, dashes, invisible marks
 * or the country's prefix. What is no number stays as it was typed.
 */
export function asPhoneNumber(typed: string) {
  const plain = typed.normalize('NFKC').replace(/[\s\p{Cf}\p{Pd}()]/gu, '')
  return /^\+?\d*$/.test(plain) ? plain.replace(/^(\+|00)86(?=1\d{10}$)/, '') : typed
}
