/** The app's named signals, each with its one argument. */
export interface AppEvents {
  /** A frame's JSON text. Screens receive frames through `liveFrames`, never through this event. */
  socketResule: { data: string }
  /** False when a connection has just opened, true when it is lost. */
  socketConnect: boolean
  alarmInfo: Record<string, unknown>
  refreshScene: unknown
  updateScene: unknown
  refreshData: void
  refreshPadData: void
  aggregation: void
  /** The user was refused something: what it was asked of may be gone. */
  refusal: void
  reGetVersion: void
  theme: string
  webrtcdata: string
}

type Listener<Name extends keyof AppEvents> = (argument: AppEvents[Name]) => void

const listeners = new Map<keyof AppEvents, Set<Listener<never>>>()

/** Calls each listener; one that throws is reported and doesn't stop the others. */
export function tellEach<Argument>(targets: Iterable<(argument: Argument) => void>, argument: Argument) {
  for (const listener of [...targets]) {
    try {
      listener(argument)
    } catch (error) {
      void Promise.reject(error)
    }
  }
}

export const appEvents = {
  /** Returns a function to stop listening. In a screen, `useAppEvent` does that by itself. */
  on<Name extends keyof AppEvents>(name: Name, listener: Listener<Name>) {
    const named = listeners.get(name) ?? new Set()
    listeners.set(name, named.add(listener))
    return () => void named.delete(listener)
  },

  emit<Name extends keyof AppEvents>(
    name: Name,
    ...[argument]: undefined extends AppEvents[Name] ? [AppEvents[Name]?] : [AppEvents[Name]]
  ) {
    tellEach((listeners.get(name) ?? []) as Iterable<Listener<Name>>, argument as AppEvents[Name])
  },
}
