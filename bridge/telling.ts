const told = new Set<string>()

/** For whoever runs this program, in the terminal: it may be up for years, and its troubles may come back every second. */
export function tellOnce(news: string) {
  if (!told.has(news)) console.error(news)
  told.add(news)
}
