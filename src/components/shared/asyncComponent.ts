// eslint-disable-next-line no-restricted-syntax -- the one place that wraps it
import { defineAsyncComponent as defineWithOptions } from 'vue'
import { cloneVNode, defineComponent, getCurrentInstance, h, ref } from 'vue'
import type { AsyncComponentLoader, Component } from 'vue'
import LoadFailure from './LoadFailure.vue'

/** Trying again draws the screen once more in this place, with all that its host gave it. */
const errorComponent = defineComponent(
  () => {
    const screen = getCurrentInstance()!.parent!
    const triesAgain = ref(false)
    return () =>
      triesAgain.value
        ? cloneVNode(screen.vnode)
        : h(LoadFailure, { onRetry: () => (triesAgain.value = true) })
  },
  { props: ['error'], inheritAttrs: false },
)

/** Vue's own leaves a blank where the code can't be loaded. This one says so, and offers to try again. */
export const defineAsyncComponent = <Screen extends Component>(loader: AsyncComponentLoader<Screen>) =>
  defineWithOptions({ loader, errorComponent })
