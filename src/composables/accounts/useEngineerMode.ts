import { ref } from 'vue'
import { toast } from '@/platform/feedback'
import { session } from '@/utils/session'

/** The menu entry for engineer mode: on after an engineer's check, off with a tap. */
export function useEngineerMode() {
  const isChecking = ref(false)

  function toggle() {
    if (!session.user.debugging) isChecking.value = true
    else if (!session.isEngineer) {
      session.patch({ debugging: false })
      toast('已关闭调试权限!')
    }
  }

  return { isChecking, toggle }
}
