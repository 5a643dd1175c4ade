/** Ends an operation with a reply other than 200. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly code: number,
  ) {
    super(message)
  }
}

/** The codes of requests that only a faulty client sends. */
export const MALFORMED = 400
export const UNKNOWN_PATH = 404

export function refuse(msg: string, code = 500): never {
  throw new Refusal(msg, code)
}
