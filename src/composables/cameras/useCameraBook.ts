import { computed, ref } from 'vue'
import { toast } from '@/platform/feedback'
import { cameraList, type CameraEntry } from '@/utils/cameras/cameraList'

const NONE = -1

/** Edits the home's cameras. Typing changes `draft`, a copy, which only `save` puts into the list. */
export function useCameraBook({ deleteKeepsDraft = false } = {}) {
  const entries = computed(() => cameraList.entries)
  const selected = ref(NONE)
  const draft = ref<CameraEntry>({ name: '', video_url: '' })

  function choose(index: number) {
    selected.value = index
    draft.value = { name: '', video_url: '', ...entries.value[index] }
  }

  return {
    entries,
    selected,
    draft,
    toggle: (index: number) => choose(index === selected.value ? NONE : index),
    /** Takes back what was typed over a selected entry. A new entry's draft stays. */
    abandon() {
      if (selected.value !== NONE) choose(selected.value)
    },
    remove(index: number) {
      cameraList.remove(index)
      if (!deleteKeepsDraft) choose(NONE)
    },
    /** False when the draft was refused. */
    save() {
      const complaint = cameraList.complaintAbout(draft.value)
      if (complaint) {
        toast(complaint)
        return false
      }
      cameraList.save(draft.value, selected.value)
      choose(NONE)
      return true
    },
  }
}
