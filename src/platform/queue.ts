/** Returns a function that runs tasks one after the other. A task that fails doesn't hold up the next. */
export function createQueue() {
  let last: Promise<unknown> = Promise.resolve()
  return <Result>(task: () => Result | Promise<Result>) => {
    const result = last.then(task)
    last = result.catch(() => {})
    return result
  }
}
