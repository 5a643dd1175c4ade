const MB = 1024 * 1024

/** What the bridge holds for others, in bytes. Past a limit, that one request or line fails. */
export const limits = {
  /** A camera's playlist, as it came and as it is rewritten together. */
  playlist: 8 * MB,
}
