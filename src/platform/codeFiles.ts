import { shallowRef } from 'vue'

const fetched = new Map<string, Promise<void>>()

/** Counts the loads of code that have failed. */
export const failedLoads = shallowRef(0)

/** Brings a file into the browser's cache, and rejects when it can't. */
export async function fetchFile(address: string) {
  const reply = await fetch(address)
  if (!reply.ok) throw new Error(`${address} is answered with ${reply.status}`)
  await reply.arrayBuffer()
}

function fetchOnce(file: string) {
  const fetching = fetched.get(file) ?? fetchFile(`/${file}`)
  fetched.set(file, fetching)
  fetching.catch(() => fetched.delete(file))
  return fetching
}

/**
 * The build wraps every `import()` in this. A browser never tries a failed import again while the page
 * lives, so the import begins only when its files have arrived.
 */
export async function fetchThenImport<Module>(load: () => Promise<Module>, files: string[] = []) {
  try {
    await Promise.all(files.map(fetchOnce))
    return await load()
  } catch (error) {
    failedLoads.value++
    throw error
  }
}
