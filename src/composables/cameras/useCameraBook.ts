import { computed, ref } from 'vue'
import { toast } from '@/platform/feedback'
import { cameraList, type CameraEntry } from '@/utils/cameras/cameraList'

const NONE = -1

/** Edits the home's cameras. Typing changes `draft`, a copy, which only `save` puts into the list. */
export function useCameraBook({ deleteKeepsDraft = false } = {}) {
  const entries = computed(() => cameraList.entries)
  const draft = ref<CameraEntry>({ name: '', video_url: '' })
  /** The entry that the draft will replace; without one it is added. */
  let edited = NONE

  function edit(index: number) {
    edited = index
    draft.value = { name: '', video_url: '', ...entries.value[index] }
  }

  return {
    entries,
    draft,
    edit,
    /** Takes back what was typed over an entry. A new entry's draft stays. */
    abandon() {
      if (edited !== NONE) edit(NONE)
    },
    remove(index: number) {
      cameraList.remove(index)
      if (!deleteKeepsDraft) edit(NONE)
    },
    /** False when the draft was refused. */
    save() {
      const complaint = cameraList.complaintAbout(draft.value)
      if (complaint) {
        toast(complaint)
        return false
      }
      cameraList.save(draft.value, edited)
      edit(NONE)
      return true
    },
  }
}
