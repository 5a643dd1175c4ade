import { tellOnce } from './telling'

const isAboutCertificate = (code: unknown): code is string => /CERT|LEAF_SIGNATURE/.test(String(code))

/**
 * The app can only say that the server doesn't answer, so whoever sets it up is told once in the terminal when
 * the reason is its certificate. Nothing else of the address or the error is printed, as either may hold a secret.
 */
export function tellDistrust({ host }: URL, error: unknown) {
  // `fetch` wraps it.
  const { code, cause } = error as { code?: unknown; cause?: { code?: unknown } }
  const reason = [code, cause?.code].find(isAboutCertificate)
  if (!reason) return
  tellOnce(
    `The certificate of ${host} is not trusted (${reason}). If no public authority issued it, see NODE_EXTRA_CA_CERTS in the README.`,
  )
}
