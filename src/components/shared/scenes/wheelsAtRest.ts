import { inject, onScopeDispose, provide, type InjectionKey } from 'vue'

type Settle = () => Promise<void> | undefined

const wheelsKey: InjectionKey<Set<Settle>> = Symbol('wheels')

/** A wheel reports only when it rests. This gives a way to run an action after stopping all wheels below. */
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
