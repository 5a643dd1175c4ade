import { onScopeDispose } from 'vue'
import { appEvents, type AppEvents } from '@/utils/appEvents'

/** Listens to an app event for as long as the screen lives. */
export function useAppEvent<Name extends keyof AppEvents>(
  name: Name,
  listener: (argument: AppEvents[Name]) => void,
) {
  onScopeDispose(appEvents.on(name, listener))
}

/** Acts whenever the live socket has opened: what was reported while it was down has to be read again. */
export function useReconnection(readAgain: () => unknown) {
  useAppEvent('socketConnect', (isLost) => void (isLost || readAgain()))
}
