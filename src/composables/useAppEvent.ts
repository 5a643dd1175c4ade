import { onScopeDispose, watch } from 'vue'
import { usePage } from '@/platform/pageStack'
import { isAppInFront } from '@/platform/system'
import { appEvents, type AppEvents } from '@/utils/appEvents'
import { QUIETLY } from '@/utils/ask'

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

/**
 * Acts when the app comes back with this page in front: what others have changed meanwhile is announced by nobody.
 * The network may not be back yet, so a failure goes untold.
 */
export function useReturn(readAgain: (asking: typeof QUIETLY) => unknown) {
  const { isFront } = usePage()
  watch(isAppInFront, (isBack) => void (isBack && isFront.value && readAgain(QUIETLY)))
}
