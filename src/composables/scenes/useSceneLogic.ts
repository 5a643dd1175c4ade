import { computed } from 'vue'
import { showActionSheet } from '@/platform/feedback'
import { autoSceneStore } from '@/utils/scenes/autoSceneStore'

const titles = { or: '当满足任一条件时', and: '当满足所有条件时' }

/** Whether one condition of an automation is enough, or all must hold. */
export function useSceneLogic() {
  const logicTitle = computed(() => titles[autoSceneStore.logic])

  async function chooseLogic() {
    const index = await showActionSheet([titles.or, titles.and])
    if (index !== undefined) autoSceneStore.logic = index === 0 ? 'or' : 'and'
  }

  return { logicTitle, chooseLogic }
}
