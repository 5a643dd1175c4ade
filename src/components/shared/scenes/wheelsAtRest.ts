import { inject, onScopeDispose, provide, type InjectionKey } from 'vue'

type Settle = () => Promise<void> | undefined

const wheelsKey: InjectionKey<Set<Settle>> = Symbol('wheels')

/** A wheel emits only once it has stopped. Returns a function that stops all wheels below, then runs an action. */
export function useWheelsAtRest() {
  const wheels = new Set<Settle>()
  provide(wheelsKey, wheels)
  let isStopping = false

  return async function atRest(action: () => void) {
    if (isStopping) return
    isStopping = true
    for (const settle of wheels) await settle()
    isStopping = false
    action()
  }
}

export function stopsWithHost(settle: Settle) {
  const wheels = inject(wheelsKey, undefined)
  wheels?.add(settle)
  onScopeDispose(() => wheels?.delete(settle))
}
