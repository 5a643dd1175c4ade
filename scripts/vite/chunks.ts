// How the code is cut into files. A start fetches two: `start`, and the home screen or the login form.
import type { Plugin, Rolldown } from 'vite'

/** Alarms and calls come with the first script: an open page must not need the bridge's files for them. */
const START = [
  'main.ts',
  'pages/login/login.vue',
  'pages/user/alarmPage.vue',
  'pages/home/webrtc/answerPhone.vue',
  'pages/home/webrtc/webRTCView.vue',
  'pages/home/webrtc/iOSWebRTCView.vue',
  'platform/feedback/ModalDialog.vue',
]

/** What follows the splash. A module that two of them need goes into `start`. */
const FIRST_SCREENS = {
  'phone-home': ['pages/index/index.vue'],
  'pad-home': ['pages/index/pad_index.vue'],
  login: ['components/Phone-LoginPage/Phone-LoginPage.vue', 'components/Pad-LoginPage/Pad-LoginPage.vue'],
}

/** A file of an area, with the area's name, or one at the root of its layer. */
const SHARED_FILE = /^(?:components\/shared|composables|utils)\/(?:([^/?]+)\/)?|^(?:platform|types)\//

type Graph = Pick<Rolldown.PluginContext, 'getModuleInfo' | 'getModuleIds'>

function assignChunks(graph: Graph, sources: string) {
  function withImports(ids: string[]) {
    const found = new Set(ids)
    for (const id of found) graph.getModuleInfo(id)?.importedIds.forEach((other) => found.add(other))
    return [...found]
  }
  const neededBy = (files: string[]) => withImports(files.map((file) => sources + file))

  const chunks = new Map<string, string>()
  for (const [name, files] of Object.entries(FIRST_SCREENS)) {
    for (const id of neededBy(files)) chunks.set(id, chunks.has(id) ? 'start' : name)
  }
  for (const id of neededBy(START)) chunks.set(id, 'start')

  // Any other screen is a file of its own, beside one for its area and one for what all areas use.
  // Libraries and whatever else is loaded on demand stay out of these, with all that imports them.
  function sharedChunkOf(id: string) {
    const match = id.startsWith(sources) && SHARED_FILE.exec(id.slice(sources.length))
    return match && !graph.getModuleInfo(id)?.dynamicImporters.length ? (match[1] ?? 'common') : undefined
  }
  const chunkOf = (id: string) => chunks.get(id) ?? sharedChunkOf(id)
  for (const id of graph.getModuleIds()) {
    const name = chunkOf(id)
    if (name && withImports([id]).every((other) => other.startsWith('\0') || chunkOf(other)))
      chunks.set(id, name)
  }
  return chunks
}

const isChunk = (file: string, names: string[]) => names.some((name) => file.startsWith(`assets/${name}-`))

/** `sources` is the path of src/, with its last slash. */
export function chunks(sources: string): Plugin {
  let assigned = new Map<string, string>()
  return {
    name: 'chunks',
    apply: 'build',
    config: () => ({
      build: {
        // One style sheet has one order, whichever screens were opened, and can't go missing later.
        cssCodeSplit: false,
        modulePreload: {
          polyfill: false,
          // The files that `fetchThenImport` is given. The home screen has no time for its detour.
          resolveDependencies(file, imported, { hostType }) {
            if (hostType === 'html') return imported
            if (isChunk(file, ['phone-home', 'pad-home'])) return []
            return [...new Set([file, ...imported])].filter(
              (other) => !isChunk(other, ['start', 'rolldown-runtime']),
            )
          },
        },
        rolldownOptions: {
          output: {
            codeSplitting: {
              groups: [
                {
                  debugName: 'chunks',
                  name: (id) => assigned.get(id),
                  includeDependenciesRecursively: false,
                },
              ],
            },
          },
        },
      },
    }),
    buildEnd() {
      assigned = assignChunks(this, sources)
    },
  }
}
