import { reactive, ref, shallowRef } from 'vue'
import { useSingleFlight } from '@/composables/useSingleFlight'
import { toast } from '@/platform/feedback'
import { system } from '@/platform/system'
import { withoutBlanks } from '@/utils/panels/panelKeys'

interface NameQuestion {
  title: string
  value: string
  placeholder: string
  /** True when the name was taken; otherwise the dialog stays open with its text. */
  save(name: string): Promise<boolean>
}

/** The dialog that names a panel, a key or a key's device. A double tap saves once. */
export function useNameDialog() {
  const question = shallowRef<NameQuestion>()
  const isOpen = ref(false)

  function open(asked: NameQuestion) {
    question.value = asked
    isOpen.value = true
  }

  const { run: confirm, isBusy } = useSingleFlight(async (typed: string) => {
    const asked = question.value
    if (!asked || !isOpen.value) return
    const name = withoutBlanks(typed)
    if (name === '') return toast(system.isPad ? '输入的内容不能为空!' : '输入的名称不能为空!')
    if ((await asked.save(name)) && question.value === asked) isOpen.value = false
  })

  return reactive({ question, isOpen, isBusy, open, confirm, close: () => void (isOpen.value = false) })
}

export type NameDialog = ReturnType<typeof useNameDialog>
