import { ref } from 'vue'

const FAR_PX = 1000

/** Follows the scroll events of a list and scrolls it back to the top. */
export function useBackToTop() {
  const isFar = ref(false)
  let list: Element | undefined

  function onScroll({ target }: Event) {
    if (!(target instanceof Element)) return
    list = target
    isFar.value = target.scrollTop > FAR_PX
  }

  return { isFar, onScroll, toTop: () => list?.scrollTo({ top: 0, behavior: 'smooth' }) }
}
